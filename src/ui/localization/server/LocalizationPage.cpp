#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"
#include "server/OneByOne.h"
#include "server/WrittenContent.h"
#include "ui/localization/LocalizationService.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

// Serves the texts as they are in the content folder now. A changed text reaches who is playing within a minute, without
// a new client. The texts of the sample pages are included, which developers open like any screen.
class LocalizationPage : public ServerPage {
public:
    explicit LocalizationPage(GameServer& server) : server(server) {
        for (const std::string& file : Folder(server.settings().content).inside(folder).files()) {
            if (!file.ends_with(LocManager::locFileExtension)) continue;
            (void)shareContent<Texts>(server, folder + file);  // mistakes in them are told now
            whenWritten(server, folder + file, [this, file] { tellAll(file); });
        }
        server.on<StartLocDataSubscriptionCommand>(
            [this](ServerCall& call, const StartLocDataSubscriptionCommand::Params& params) {
                if (call.player.get<PlayerLanguage>().language != params.language) {
                    call.player.change<PlayerLanguage>().language = params.language;
                    this->server.tell(call, LanguageChosen());
                }
                const auto table = tableOf(params.language);
                if (table) known[call.player.id] = table->hashCode;
                const bool isKnown = !table || table->hashCode == params.userLocState;
                return StartLocDataSubscriptionCommand::Result{isKnown ? nullptr : table};
            });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) { tell(player); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { known.erase(player.id); });
    }

private:
    using Texts = OrderedMap<std::string, std::string>;
    static inline const std::string folder = "Data/Localization/";
    static std::string fileOf(const std::string& language) {
        return language + std::string(LocManager::locFileExtension);
    }

    std::shared_ptr<LocFileData> tableOf(const std::string& language) {  // none for a language without texts
        const Folder content(server.settings().content);
        const auto texts = content.inside(folder).read(fileOf(language));
        if (!texts) return nullptr;
        const std::string samples =
            content.inside("blueprints/Blueprints/Samples").read(fileOf(language)).value_or("{}");
        const auto version = ContentHash().add(*texts).add(samples).value();
        auto table = std::make_shared<LocFileData>(
            LocFileData{readContent<Texts>(server, folder + fileOf(language)), std::int64_t(version)});
        if (table->locData.empty()) return nullptr;  // nothing in it can be read, and games keep what they have
        for (auto& [key, text] : readJson<Texts>(samples)) table->locData[key] = text;
        return table;
    }

    void tellAll(const std::string& file) {
        eachConnected(server, [this, file](ServerPlayer& player) {
            if (fileOf(player.get<PlayerLanguage>().language) == file) tell(player);
        });
    }
    // Only what the player's game does not have: a table is the largest message of all.
    void tell(ServerPlayer& player) {
        const auto has = known.find(player.id);
        if (has == known.end()) return;  // the game will ask
        LocDataUpdatedMessage message;
        message.updatedLocData = tableOf(player.get<PlayerLanguage>().language);
        if (!message.updatedLocData || message.updatedLocData->hashCode == has->second) return;
        has->second = message.updatedLocData->hashCode;
        player.push<LocalizationTopic>(std::move(message));
    }

    GameServer& server;
    std::map<std::string, std::int64_t> known;  // the version of the table that a player's game has
};
const ServerPageClass<LocalizationPage> localizationPage;

}

}
