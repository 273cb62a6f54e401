#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"
#include "server/WrittenContent.h"
#include "ui/localization/LocalizationService.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

// Serves the texts as they are in the content folder now: a changed text shows at the next login, without a new client.
// The texts of the sample pages are included, which developers open like any screen.
class LocalizationPage : public ServerPage {
public:
    explicit LocalizationPage(GameServer& server) {
        for (const std::string& file : Folder(server.settings().content).inside(folder).files())
            if (file.ends_with(LocManager::locFileExtension)) (void)textsIn(server, file);  // mistakes are told now
        server.on<StartLocDataSubscriptionCommand>(
            [&server](ServerCall& call, const StartLocDataSubscriptionCommand::Params& params) {
                StartLocDataSubscriptionCommand::Result result;
                if (call.player.get<PlayerLanguage>().language != params.language)
                    call.player.change<PlayerLanguage>().language = params.language;
                const Folder content(server.settings().content);
                const std::string file = params.language + std::string(LocManager::locFileExtension);
                const auto texts = content.inside(folder).read(file);
                if (!texts) return result;
                const std::string samples = content.inside("blueprints/Blueprints/Samples").read(file).value_or("{}");
                const auto version = std::int64_t(ContentHash().add(*texts).add(samples).value());
                if (version == params.userLocState) return result;
                result.updatedLocData = std::make_shared<LocFileData>();
                result.updatedLocData->locData = textsIn(server, file);
                for (auto& [key, text] : readJson<Texts>(samples)) result.updatedLocData->locData[key] = text;
                result.updatedLocData->hashCode = version;
                return result;
            });
    }

private:
    using Texts = OrderedMap<std::string, std::string>;
    static inline const std::string folder = "Data/Localization/";

    static Texts textsIn(GameServer& server, const std::string& file) {
        return readContent<Texts>(server, folder + file);
    }
};
const ServerPageClass<LocalizationPage> localizationPage;

}

}
