/*
 * Defines how a player's notes and the smaller records inside them are stored as JSON. Each field
 * list ties a stored key to a member and is used for both reading and writing, so the two
 * directions cannot drift apart. Most records need nothing more, but a video record also converts
 * an older form while it is read. Withdraw works on the messages in memory and leaves storing them
 * to Save.
 */
#include "state/Notes.h"

#include "state/Stored.h"

#include <utility>

// The specializations in this file stand before the constructors and Save methods, because a
// template has to be specialized before its first use.
template <>
constexpr auto Stored::Fields<HeroLoan> = std::tuple(Field{"hero", &HeroLoan::Hero},
                                                     Field{"renown", &HeroLoan::Renown});

template <>
constexpr auto Stored::Fields<LoginStreak> = std::tuple(Field{"day", &LoginStreak::Day},
                                                        Field{"streak", &LoginStreak::Days},
                                                        Field{"claimed", &LoginStreak::IsClaimed});

// The key "until" belongs to OlderEnd, so a search for the member's name does not find it in
// stored data.
template <>
constexpr auto Stored::Fields<DailyGems> = std::tuple(Field{"gems", &DailyGems::Gems},
                                                      Field{"day", &DailyGems::Day},
                                                      Field{"left", &DailyGems::Left},
                                                      Field{"until", &DailyGems::OlderEnd});

template <>
constexpr auto Stored::Fields<WatchedVideo> = std::tuple(Field{"id", &WatchedVideo::ID},
                                                         Field{"battle", &WatchedVideo::Battle},
                                                         Field{"card", &WatchedVideo::Card});

// "std" and "rwc" are the two slots for videos; the constructor below also meets "rwc" as a value
// in the older form.
template <>
constexpr auto Stored::Fields<VideoRecord> = std::tuple(Field{"next", &VideoRecord::Next},
                                                        Field{"std", &VideoRecord::ForGems},
                                                        Field{"rwc", &VideoRecord::ForCard});

template <>
constexpr auto Stored::Fields<EventRecord> = std::tuple(Field{"counts", &EventRecord::Deeds},
                                                        Field{"points", &EventRecord::Points},
                                                        Field{"milestone", &EventRecord::Milestone},
                                                        Field{"place", &EventRecord::Place},
                                                        Field{"isPaid", &EventRecord::HasPrize});

// Stored as [card, number].
template <>
struct Stored::Kind<WorkshopJob::Part> {
    // The place in the list gives the meaning, so Read and Write must keep the same order: [12, 3]
    // is card 12, three times.
    static void Read(WorkshopJob::Part& part, const Json& kept) {
        part = {int(kept.At(0).Int()), int(kept.At(1).Int())};
    }
    static Json Write(const WorkshopJob::Part& part) { return Json::List({part.Card, part.Number}); }
};

// The parts inside a job go through the pair form above, while the job itself is stored with named
// keys.
template <>
constexpr auto Stored::Fields<WorkshopJob> = std::tuple(Field{"type", &WorkshopJob::Type},
                                                        Field{"made", &WorkshopJob::Made},
                                                        Field{"number", &WorkshopJob::Number},
                                                        Field{"parts", &WorkshopJob::Parts},
                                                        Field{"seconds", &WorkshopJob::Seconds},
                                                        Field{"until", &WorkshopJob::Until});

template <>
constexpr auto Stored::Fields<Goods> = std::tuple(Field{"filling", &Goods::Filling},
                                                  Field{"places", &Goods::Places});

template <>
constexpr auto Stored::Fields<Debt> = std::tuple(Field{"at", &Debt::At}, Field{"text", &Debt::Text},
                                                 Field{"list", &Debt::Rewards});

// Several keys differ from their members, such as "rated" for Rating, "gauntlet" for GauntletScore
// and "unwon" for UnwonLevels. A member that is missing here would be lost when the notes are
// saved and read again.
template <>
constexpr auto Stored::Fields<Notes> = std::tuple(
    Field{"tester", &Notes::IsTester}, Field{"premium", &Notes::IsPremium},
    Field{"visited", &Notes::HasVisited}, Field{"seen", &Notes::Seen}, Field{"there", &Notes::There},
    Field{"luck", &Notes::Luck}, Field{"rolls", &Notes::Rolls}, Field{"renamed", &Notes::Renamed},
    Field{"rated", &Notes::Rating}, Field{"tutorials", &Notes::Tutorials}, Field{"battles", &Notes::Battles},
    Field{"wins", &Notes::Wins}, Field{"deck", &Notes::Deck}, Field{"area", &Notes::Area},
    Field{"gifts", &Notes::Gifts}, Field{"tips", &Notes::Tips}, Field{"story", &Notes::Story},
    Field{"skipped", &Notes::SkippedLevels}, Field{"unwon", &Notes::UnwonLevels},
    Field{"explored", &Notes::Explored}, Field{"given", &Notes::Given}, Field{"deckPages", &Notes::DeckPages},
    Field{"rations", &Notes::Rations}, Field{"gauntlet", &Notes::GauntletScore},
    Field{"gauntletWeek", &Notes::GauntletWeek}, Field{"gauntletTold", &Notes::GauntletTold},
    Field{"gauntletRank", &Notes::GauntletRank}, Field{"gauntletPrize", &Notes::GauntletPrize},
    Field{"keep", &Notes::Keep}, Field{"war", &Notes::War}, Field{"events", &Notes::Events},
    Field{"quest", &Notes::ClanQuest}, Field{"login", &Notes::Login}, Field{"dailyGems", &Notes::DailyGems},
    Field{"video", &Notes::Video}, Field{"messages", &Notes::Messages}, Field{"told", &Notes::Told},
    Field{"packs", &Notes::Packs}, Field{"dealt", &Notes::Dealt}, Field{"purchase", &Notes::Purchase},
    Field{"dealtAt", &Notes::DealtAt}, Field{"shelves", &Notes::Shelves}, Field{"orders", &Notes::Orders},
    Field{"jobs", &Notes::Jobs}, Field{"lent", &Notes::Lent}, Field{"helped", &Notes::Helped},
    Field{"debts", &Notes::Debts}, Field{"bought", &Notes::Bought}, Field{"shelvesTold", &Notes::ShelvesTold},
    Field{"clan", &Notes::Clan}, Field{"sharedWeeks", &Notes::SharedWeeks});

// Reads the current form first and then looks for "slot", which only the older form has. Without
// it the record is complete. Otherwise the keys of the old form, which the field list does not
// know, are cleared from Newer; if they were stored again, the old video would be converted anew
// at each reading and replace a later one.
VideoRecord::VideoRecord(const Json& kept) {
    Stored::ReadFields(*this, kept);
    const std::string slot = kept["slot"].Text();
    if (slot.empty()) return;
    // Older servers stored only one video, either for gems or for a card.
    Newer = {};
    // An id of one character or none leaves both slots as they were read. Otherwise the slot
    // decides: "rwc" with the id "ab12" and battle 7 fills ForCard, and any other slot name fills
    // ForGems.
    if (kept["id"].Text().size() > 1)  // "0" means that the video was refused
        (slot == "rwc" ? ForCard : ForGems) =
            WatchedVideo{kept["id"].Text(), int(kept["battle"].Int()), kept["card"]};
}

Json VideoRecord::Save() const { return Stored::WriteFields(*this); }

Notes::Notes(const Json& saved) { Stored::ReadFields(*this, saved); }

Json Notes::Save() const { return Stored::WriteFields(*this); }

// Removes all messages of one type and keeps the order of the others: withdrawing a from a, b, a
// leaves b. If no message has the type, the same list is put back.
void Notes::Withdraw(const std::string& type) {
    // The const access yields a list to copy, so Messages itself stays unchanged until the
    // filtered copy replaces it.
    Json::Items left = std::as_const(Messages).AsItems();
    std::erase_if(left, [&](const Json& message) { return message["t"].Text() == type; });
    // When nothing is left, a default Json is stored instead of an empty list.
    Messages = left.empty() ? Json() : Json(std::move(left));
}
