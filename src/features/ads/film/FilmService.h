#pragma once
#include <set>

#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "engine/files/Preferences.h"
#include "engine/object/Event.h"
#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

class FilmPlayer;

// Flights over our own holes that the player can watch. The server says which one comes next and how often. Its hole is
// downloaded before anybody asks for the film. A part of the world: it outlives a soft restart, unlike a running film.
class FilmService : public Object {
public:
    enum class Format { Rewarded, Interstitial };  // the second one has no reward
    struct Impression {
        std::optional<double> revenue;  // dollars; these films earn nothing
        std::string adUnit, placement, precision, instanceName, adNetwork;
    };
    // What happens to a film, for the code that has asked for it.
    struct Moments {
        Event<> opened, closed, clicked;
        Event<const std::string&> showFailed;
        Event<const std::string&, int> rewarded;  // the name of the reward, and how many
        Event<const Impression&> impression;
    };
    Moments& moments(Format format) { return format == Format::Rewarded ? rewarded : interstitial; }
    Event<> availabilityChanged;

    void start(const std::string& appKey);
    void beginAnew();  // after a soft restart, which closes the hole's files
    void setUserId(const std::string& id);
    // This goes with each request: "gdpr" with a consent, "do_not_sell", or nothing. Only with a consent the request
    // also names the holes that the player knows, so that the next film shows a new one.
    void setPolicy(Json policy, bool mayTellWhatWasPlayed);

    bool isAvailable() const;
    bool isPlacementCapped(const std::string& placement) const { return capped.contains(placement); }
    void show(Format format, const std::string& placement);  // opens, or fails
    bool isRewardOnItsWay() const;  // the last film was seen to the end, but the server has not heard it yet
    void tick();                    // about once a second, while a game runs

private:
    struct Film {
        std::string id, course, line, link;  // "heron 4"; the link is a page about the course
        int hole = 0;
        static void describe(Fields<Film>& f);
    };
    struct Answer {
        std::optional<Film> film;
        std::set<std::string> capped;  // placements that show none now
        static void describe(Fields<Answer>& f);
    };
    struct Seen {  // what the server has not heard yet
        std::string run, player, placement, film;
        static void describe(Fields<Seen>& f);
    };
    Promise<Json> send(const std::string& path, const Json& body);  // rejected when the server gives no answer
    void ask();
    void bring();
    void setReady(bool isReady);
    void followPlayer(Format format, const Seen& seen, const std::string& link);
    void askForAnother();
    void noteSeen(const Seen& seen);
    void tellSeen();
    void forget(const std::string& run);
    void keepUnheard();

    Moments rewarded, interstitial;
    std::string appKey, userId, running;  // the last one: a new id for each showing
    Json policy;
    bool mayTellPlayed = false, isReady = false, isAsking = false;
    bool mayBeClosed = false;  // the files of the next film's hole, with those of other holes
    std::optional<Film> next;
    std::set<std::string> capped, broken;  // the second ones: holes that could not be shown
    std::vector<Seen> unheard;
    Ref<FilmPlayer> player;
    double nextAsk = 0, nextTell = 0;  // real time of the world
    bool isTelling = false;
};

// The holes that were played on this device, such as "heron 4". A part of the world.
class PlayedHoles {
public:
    std::set<std::string> all() const {
        using Holes = std::set<std::string>;
        return World::current().part<Preferences>().record<Holes>(key).value_or(Holes());
    }
    void add(const std::string& hole) {
        auto known = all();
        if (known.insert(hole).second) World::current().part<Preferences>().set(key, writeJson(known));
    }

private:
    static constexpr const char* key = "PlayedHoles";
};

}
