/*
 * Answers a client's request for texts with the whole table of its language, read from the content
 * folder. The client keeps the version that comes with it and sends it along the next time, so
 * that an unchanged table is not sent again. A result without data means that there is nothing
 * newer or no such file.
 */
#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"
#include "server/GameServer.h"
#include "ui/localization/LocalizationService.h"

namespace Game {

namespace {

// The texts as they stand in the content folder now: who changes one sees it at the next login, without a new client.
class LocalizationPage : public ServerPage {
public:
    explicit LocalizationPage(GameServer& server) {
        server.on<StartLocDataSubscriptionCommand>(
            [&server](ServerCall&, const StartLocDataSubscriptionCommand::Params& params) {
                StartLocDataSubscriptionCommand::Result result;
                auto texts = Folder(server.settings().content)
                                 .inside("Data/Localization")
                                 .read(params.language + std::string(LocManager::locFileExtension));
                if (!texts) return result;
                // The version is made from the file's content, so nobody has to count it up. A
                // client with built-in texts sends 0.
                const auto version = std::int64_t(ContentHash().add(*texts).value());
                if (version == params.userLocState) return result;
                result.updatedLocData = std::make_shared<LocFileData>();
                // Parsed only now, when the versions are known to differ.
                result.updatedLocData->locData = readJson<OrderedMap<std::string, std::string>>(*texts);
                result.updatedLocData->hashCode = version;
                return result;
            });
    }
};
const ServerPageClass<LocalizationPage> localizationPage;

}

}
