#include "state/Spoils.h"

#include <utility>

namespace {

constexpr std::pair<const char*, std::set<int> Spoils::Changes::*> Lists[] = {
    {"cards", &Spoils::Changes::Cards},
    {"heroes", &Spoils::Changes::Heroes},
    {"decks", &Spoils::Changes::Decks},
    {"areas", &Spoils::Changes::Areas},
    {"gifts", &Spoils::Changes::Gifts}};

}  // namespace

Spoils::Spoils(const Json& saved)
    : Battle(int(saved["battle"].Int(-1))),
      Summary(saved["claim"]),
      Gold(saved["gained"].Int()),
      LockedCard(saved["locked"]),
      Lesson(saved["lesson"]),
      IsUnclaimed(saved.Has("won")),
      Deck(int(saved["won"]["deck"].Int())),
      IsOpen(saved.Has("news")),
      IsTold(saved["told"].Int() == 1),
      Newer(saved, {"battle", "claim", "gained", "deeds", "locked", "lesson", "won", "news", "told"}) {
    for (const Json& deed : saved["deeds"].AsItems()) Deeds.push_back(deed.Text());
    for (const auto& [card, copies] : saved["won"]["cards"].AsMembers())
        Cards[std::stoi(card)] = int(copies.Int());
    for (const auto& [key, list] : Lists)
        for (const Json& id : saved["news"][key].AsItems()) (Changed.*list).insert(int(id.Int()));
}

Json Spoils::Save() const {
    if (Battle < 0 && Lesson.IsNull()) return Newer.Members;
    Json saved{{"battle", Battle}, {"claim", Summary}, {"gained", Gold}, {"deeds", Json::ListOf(Deeds)}};
    saved.Merge(Newer.Members);
    if (!LockedCard.IsNull()) saved["locked"] = LockedCard;
    if (!Lesson.IsNull()) saved["lesson"] = Lesson;
    if (IsUnclaimed) {
        saved["won"] = {{"deck", Deck}, {"cards", Json::Object()}};
        for (const auto& [card, copies] : Cards) saved["won"]["cards"][std::to_string(card)] = copies;
    }
    if (!IsOpen) return saved;
    for (const auto& [key, list] : Lists) saved["news"][key] = Json::ListOf(Changed.*list);
    saved["told"] = int(IsTold);
    return saved;
}
