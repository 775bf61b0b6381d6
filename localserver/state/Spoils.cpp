/*
 * Turns the spoils of a battle into JSON and back through the lists of `Stored`, so the
 * constructor and `Save` name no single members. The specializations stand above these two
 * functions because they must be declared before the templates are instantiated there.
 */
#include "state/Spoils.h"

#include "state/Stored.h"

#include <utility>

// Each set is stored as a list of ids.
template <>
struct Stored::Kind<Spoils::Changes> {
    static constexpr std::pair<const char*, std::set<int> Spoils::Changes::*> Lists[] = {
        {"cards", &Spoils::Changes::Cards},
        {"heroes", &Spoils::Changes::Heroes},
        {"decks", &Spoils::Changes::Decks},
        {"areas", &Spoils::Changes::Areas},
        {"gifts", &Spoils::Changes::Gifts}};

    // Adds to the sets without clearing them, which suits the freshly emplaced value that the
    // optional `Changed` passes in.
    static void Read(Spoils::Changes& changes, const Json& kept) {
        for (const auto& [key, list] : Lists)
            for (const Json& id : kept[key].AsItems()) (changes.*list).insert(int(id.Int()));
    }
    // Writes a list even for an empty set, so the result is an object and not null, and `Changed`
    // is still set after reading.
    static Json Write(const Spoils::Changes& changes) {
        Json kept = Json::Object();
        for (const auto& [key, list] : Lists) kept[key] = Json::ListOf(changes.*list);
        return kept;
    }
};

template <>
constexpr auto Stored::Fields<Spoils::Won> = std::tuple(Field{"deck", &Spoils::Won::Deck},
                                                        Field{"cards", &Spoils::Won::Cards});

template <>
constexpr auto Stored::Fields<Spoils> = std::tuple(
    Field{"battle", &Spoils::Battle}, Field{"claim", &Spoils::Summary}, Field{"gained", &Spoils::Gold},
    Field{"deeds", &Spoils::Deeds}, Field{"locked", &Spoils::LockedCard}, Field{"lesson", &Spoils::Lesson},
    Field{"won", &Spoils::Unclaimed}, Field{"news", &Spoils::Changed}, Field{"told", &Spoils::IsTold});

Spoils::Spoils(const Json& saved) { Stored::ReadFields(*this, saved); }

Json Spoils::Save() const { return Stored::WriteFields(*this); }
