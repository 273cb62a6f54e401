/*
 * Keeps the written films whose hole exists in the game data, and answers from them which film
 * comes next for a player and what a browser shows about a course. The history of the player comes
 * from the caller; nothing here changes it.
 */
#include "features/ads/server/FilmList.h"

#include "engine/text/PlainText.h"
#include "models/GameDataServiceApi.h"
#include "server/GameDataPage.h"
#include "server/HtmlText.h"
#include "server/WrittenContent.h"

namespace Game {

// In "heron 4" the space is at 5, so the text from 6 on gives 4. Without a space npos + 1 wraps to
// 0 and the whole text is read. What is no number gives 0.
int ShownFilm::number() const { return readNumber<int>(hole.substr(hole.find(' ') + 1)).value_or(0); }

FilmList::FilmList(GameServer& server) : server(server) {
    constexpr const char* file = "films/films.json";
    const auto written = readContent<std::vector<ShownFilm>>(server, file);
    for (std::size_t i = 0; i < written.size(); ++i) {
        const ShownFilm& film = written[i];
        const bool isThere = isOfUse(server, file, {std::to_string(i), "hole"}, [&] {
            const auto course = courseOfAsset(gameDataOf(server), film.course());
            if (!course || !course->getHoleInfo(film.number())) throw std::runtime_error("there is no such hole");
        });
        if (isThere) films.push_back(film);
    }
}

const ShownFilm* FilmList::next(const std::vector<std::string>& seen, const std::vector<std::string>& played,
                                const std::vector<std::string>& broken) const {
    const auto rankOf = [&](const ShownFilm& film) {
        const auto last = std::ranges::find(seen, film.hole);
        const std::ptrdiff_t seenAt = last == seen.end() ? -1 : last - seen.begin();
        // The smaller pair wins: unplayed before played, then never seen (-1) before seen long
        // ago. If heron 1 and heron 2 were seen in this order and heron 3 is new but played, the
        // ranks are (false, 0), (false, 1) and (true, -1), so heron 1 is next.
        return std::pair(std::ranges::count(played, film.hole) > 0, seenAt);
    };
    const ShownFilm* best = nullptr;
    for (auto& film : films)
        if (!std::ranges::count(broken, film.hole) && (!best || rankOf(film) < rankOf(*best))) best = &film;
    return best;
}

std::optional<std::string> FilmList::pageAbout(const std::string& course) const {
    std::string rows;
    for (auto& film : films)
        if (film.course() == course)
            rows += "<li><b>" + std::to_string(film.number()) + "</b> " +
                    asHtml(film.line.contains("en") ? film.line.at("en") : "") + "\n";
    // Comes before the name is looked up, so a course without films never gets a page.
    if (rows.empty()) return std::nullopt;
    const auto known = courseOfAsset(gameDataOf(server), course);
    const std::string name = asHtml(known ? known->getName() : course);
    return "<!doctype html><meta charset=utf-8><title>" + name + "</title><h1>" + name + "</h1><ul>" + rows + "</ul>";
}

}
