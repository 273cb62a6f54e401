/*
 * Keeps one film ready ahead of time, shows it on request and tells the server about reward films
 * that were seen to the end. tick() drives it: it asks for the next film, opens closed files again
 * and repeats what the server has not heard. An answer with a new film goes to bring(), which
 * downloads the hole and marks it ready. show() then creates a player, and followPlayer() turns
 * the player's events into the moments of the format that was asked for.
 */
#include "features/ads/film/FilmService.h"

#include "assets/AssetManager.h"
#include "core/Failures.h"
#include "core/Log.h"
#include "core/text/Guid.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/Device.h"
#include "engine/files/Content.h"
#include "engine/files/Preferences.h"
#include "engine/net/Network.h"
#include "engine/text/PlainText.h"
#include "features/ads/film/FilmPlayer.h"
#include "features/news/WebPages.h"
#include "models/GameDataServiceApi.h"
#include "net/services/BuildSettings.h"
#include "net/services/SignIn.h"

namespace Game {

static constexpr const char* unheardKey = "FilmsSeen";  // in the preferences: outlasts a killed process
static constexpr double askEvery = 60, tellEvery = 2;   // seconds between two tries
static constexpr Duration longestAnswer = std::chrono::seconds(5);
static constexpr std::size_t mostUnheard = 20;  // including those of players who have left this device

void FilmService::Film::describe(Fields<Film>& f) {
    f("id", &Film::id), f("course", &Film::course), f("hole", &Film::hole), f("line", &Film::line);
    f("link", &Film::link);
}
void FilmService::Answer::describe(Fields<Answer>& f) { f("film", &Answer::film), f("capped", &Answer::capped); }
void FilmService::Seen::describe(Fields<Seen>& f) {
    f("run", &Seen::run), f("player", &Seen::player), f("placement", &Seen::placement), f("film", &Seen::film);
}

// --- what comes next

void FilmService::start(const std::string& key) {
    appKey = key;
    unheard = World::current().part<Preferences>().record<std::vector<Seen>>(unheardKey).value_or(std::vector<Seen>());
}

// Keeps the user, the broken films and the unheard ones. With both times at 0, the next tick may
// ask and tell without waiting.
void FilmService::beginAnew() {
    next.reset();
    isReady = isAsking = isTelling = false;
    nextAsk = nextTell = 0;
    policy = Json(), mayTellPlayed = false;  // another player may sign in, who has not been asked yet
}

void FilmService::setUserId(const std::string& id) {
    // The exchange returns the old id, so a call with the same id does not hurry the next
    // question.
    if (std::exchange(userId, id) != id) nextAsk = 0;
}

void FilmService::setPolicy(Json wanted, bool mayTellWhatWasPlayed) {
    mayTellPlayed = mayTellWhatWasPlayed;
    // policy already holds the new value when it is compared, so this sets the old one against the
    // new one.
    if (std::exchange(policy, std::move(wanted)) != policy) nextAsk = 0;
}

Promise<Json> FilmService::send(const std::string& path, const Json& body) {
    World& world = World::current();
    HttpRequest request{.method = HttpMethod::POST,
                        .url = world.part<BuildSettings>().fallbackGameServerUrl + path,
                        .body = writeJson(body),
                        .timeout = longestAnswer};
    request.headers.add("Film-Key", appKey);
    world.part<SignIn>().addTo(request.headers);
    return world.part<Network>().send(std::move(request)).then(this, [](const HttpResponse& answer) {
        // Throwing rejects the promise, so the answer handlers of ask() and tellSeen() are
        // skipped, and both try again after their wait.
        if (answer.status != 200) throw std::runtime_error("no answer about films: " + std::to_string(answer.status));
        return readJson(answer.body);
    });
}

// "heron" and 4 give "courses/heron/hole-04.json", the same file that FilmPlayer::play() looks
// for.
static std::string filesOf(const std::string& course, int hole) {
    return "courses/" + course + "/hole-" + formatted("%02d", hole) + ".json";
}

void FilmService::tick() {
    const double now = World::current().time.real;
    // The order matters: mayBeClosed is cleared only when a ready film is waiting and no player
    // runs. Otherwise it stays set for a later tick.
    if (isReady && next && !player && std::exchange(mayBeClosed, false) &&
        !World::current().part<Content>().exists(filesOf(next->course, next->hole)))
        bring();
    // Asks even when a film is ready, so that a new choice or a change in the capped placements
    // still comes in.
    if (!userId.empty() && !isAsking && !player && now >= nextAsk) ask();
    if (!unheard.empty() && !isTelling && now >= nextTell) tellSeen();
}

void FilmService::ask() {
    isAsking = true;
    World& world = World::current();
    // Set before the answer comes, so a failed question waits as long as an answered one: asked at
    // 100, then again at 160, unless something sets nextAsk to 0 first.
    nextAsk = world.time.real + askEvery;
    Json question = Json::object({{"policy", policy}, {"broken", toJson(broken)}});
    if (mayTellPlayed) question["played"] = toJson(world.part<PlayedHoles>().all());
    send("/films", question)
        .then(this,
              [this](const Json& answer) {
                  auto said = fromJson<Answer>(answer);
                  // Has to be worked out before next is overwritten. The same film again keeps its
                  // files and its readiness. No film also counts as another one, and bring() then
                  // just takes the readiness away.
                  const bool isOther = !next || !said.film || next->id != said.film->id;
                  next = std::move(said.film);
                  if (std::exchange(capped, std::move(said.capped)) != capped) availabilityChanged();
                  if (isOther) bring();
              })
        .ifPossible()
        .finally(this, [this] { isAsking = false; });
}

// Opens a hole's files: after the download they are not open yet.
static Routine open(AssetManager* assets, std::string path, std::function<void()> then) {
    co_await assets->loadBundleForScene(path);
    then();
}

// Downloads the next film's hole early, so that nobody waits for it later.
void FilmService::bring() {
    setReady(false);
    auto* assets = AssetManager::instance();
    if (!next || !assets) return;
    // Takes off the subscription of an earlier bring(), so that one is left however often this
    // runs.
    assets->onBundlesClosed().unsubscribe(this);
    assets->onBundlesClosed().subscribe(this, [this] { mayBeClosed = true; });
    const Film film = *next;
    const std::string path = assets->constructAssetPath(
        false, "Blueprints/Courses/" + film.course + "/Hole" + formatted("%02d", film.hole), ".blueprint");
    assets->downloads()
        .downloadBundlesForAssets({path})
        .then(assets,
              [this, assets, film, path](const std::string&) {
                  assets->startRoutine(open(assets, path, [this, film] {
                      // The server may have named another film during the download, and this
                      // film's files must not mark that one as ready.
                      if (!next || next->id != film.id) return;
                      if (World::current().part<Content>().exists(filesOf(film.course, film.hole)))
                          return setReady(true);
                      // With nextAsk at 0 the server is asked again without the usual wait, and
                      // the question names this film as broken.
                      broken.insert(film.id);
                      nextAsk = 0;
                  }));
              })
        .ifPossible();
}

void FilmService::setReady(bool ready) {
    if (std::exchange(isReady, ready) != ready) availabilityChanged();
}

bool FilmService::isAvailable() const { return next && isReady && !player; }

// --- the film

void FilmService::show(Format format, const std::string& placement) {
    if (!isAvailable()) return moments(format).showFailed("there is no film");
    const Film film = *next;
    const auto course = courseOfAsset(film.course);
    running = newGuid();
    player = Blueprint::load(World::current(), "Modals/Film")->instantiate().get<FilmPlayer>();
    // Has to come before play(), which can raise onFailed or onOpened before it returns.
    followPlayer(format, {running, userId, placement, film.id}, film.link);
    player->play({.course = film.course,
                  .hole = film.hole,
                  .title = course ? course->getName() : "",
                  .line = localizedText(film.line),
                  .hasReward = format == Format::Rewarded});
}

void FilmService::followPlayer(Format format, const Seen& seen, const std::string& link) {
    player->onOpened.subscribe(this, [this, format, seen] {
        // Goes first, so a listener hears that the film is shown before it hears of the
        // impression.
        moments(format).opened();
        moments(format).impression({.adUnit = format == Format::Rewarded ? "rewarded_video" : "interstitial",
                                    .placement = seen.placement,
                                    .precision = "exact",
                                    .instanceName = seen.film,
                                    .adNetwork = "own"});
    });
    player->onFailed.subscribe(this, [this, format, seen](const std::string& why) {
        LOG_ERROR("The film over " + seen.film + ": " + why);
        broken.insert(seen.film);
        auto failed = std::exchange(player, nullptr);
        // This film never opened, so its closing must stay silent. Otherwise Placement could take
        // it for a dismissal, and the real reason in showFailed would then find no placement
        // showing.
        failed->onClosed.clear();
        failed->leave();
        askForAnother();
        setReady(false);
        moments(format).showFailed(why);
    });
    player->onEnded.subscribe(this, [this, format, seen] {
        // The question itself waits until the player is gone, since tick() does not ask while
        // there is one.
        askForAnother();
        if (format == Format::Rewarded) noteSeen(seen);
    });
    player->onClicked.subscribe(this, [this, format, link] {
        moments(format).clicked();
        Device::current().openLink(pageAddress(link));
    });
    player->onClosed.subscribe(this, [this, format] {
        // Cleared first, so that isAvailable() no longer counts this player when the listeners
        // run. closed goes before availabilityChanged, because Placement passes the latter on for
        // the placement that closed has just made the last shown. After an early exit next is
        // still set, and the same film can be shown again.
        player = nullptr;
        moments(format).closed();
        availabilityChanged();
    });
}

void FilmService::askForAnother() {
    next.reset();
    nextAsk = 0;
}

// --- films that were seen to the end

void FilmService::noteSeen(const Seen& seen) {
    unheard.push_back(seen);
    // The 21st film pushes out the oldest one, whoever saw it.
    if (unheard.size() > mostUnheard) unheard.erase(unheard.begin());
    // Saved before it is sent, so that the film is told again if the process dies before the
    // answer.
    keepUnheard();
    tellSeen();
}

void FilmService::keepUnheard() {
    auto& preferences = World::current().part<Preferences>();
    preferences.set(unheardKey, writeJson(unheard));
    preferences.save();
}

bool FilmService::isRewardOnItsWay() const { return std::ranges::count(unheard, running, &Seen::run) > 0; }

void FilmService::forget(const std::string& run) {
    std::erase_if(unheard, [&run](const Seen& seen) { return seen.run == run; });
    keepUnheard();
}

// Tells the server about a film that was seen to the end, again and again until the server has heard it. A player who
// has closed the film by then finds the reward on the home screen. What another player of this device has seen waits
// until they are signed in again.
void FilmService::tellSeen() {
    // Takes the oldest film of the signed-in player. Later ones follow in later calls, once this
    // one is forgotten.
    const auto first = std::ranges::find(unheard, userId, &Seen::player);
    if (first == unheard.end()) return;
    isTelling = true;
    nextTell = World::current().time.real + tellEvery;
    const Seen seen = *first;
    send("/films/seen", toJson(seen))
        .then(this,
              [this, seen](const Json& answer) {
                  // Forgotten first, so isRewardOnItsWay() is already false when rewarded is
                  // raised.
                  forget(seen.run);
                  // A film from an earlier showing or an earlier process is struck off the list
                  // without a rewarded event.
                  if (seen.run != running) return;
                  moments(Format::Rewarded).rewarded(answer["reward"].asText(), int(answer["amount"].asInt(1)));
                  // The player may have been closed by now; rewarded has been raised either way.
                  if (player) player->showReward();
              })
        .ifPossible()
        .finally(this, [this] { isTelling = false; });
}

}
