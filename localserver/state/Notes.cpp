#include "state/Notes.h"

#include <algorithm>
#include <array>
#include <utility>
#include <variant>

namespace {

using Place = std::variant<bool Notes::*, int Notes::*, std::int64_t Notes::*,
                           std::vector<std::string> Notes::*, std::set<std::string> Notes::*, Json Notes::*>;

const std::array Table = std::to_array<std::pair<const char*, Place>>({
    {"tester", &Notes::IsTester},
    {"premium", &Notes::IsPremium},
    {"visited", &Notes::HasVisited},
    {"seen", &Notes::Seen},
    {"there", &Notes::There},
    {"luck", &Notes::Luck},
    {"rolls", &Notes::Rolls},
    {"renamed", &Notes::Renamed},
    {"rated", &Notes::Rating},
    {"tutorials", &Notes::Tutorials},
    {"battles", &Notes::Battles},
    {"wins", &Notes::Wins},
    {"deck", &Notes::Deck},
    {"area", &Notes::Area},
    {"gifts", &Notes::Gifts},
    {"tips", &Notes::Tips},
    {"story", &Notes::Story},
    {"skipped", &Notes::SkippedLevels},
    {"unwon", &Notes::UnwonLevels},
    {"explored", &Notes::Explored},
    {"given", &Notes::Given},
    {"deckPages", &Notes::DeckPages},
    {"rations", &Notes::Rations},
    {"gauntlet", &Notes::GauntletScore},
    {"gauntletWeek", &Notes::GauntletWeek},
    {"gauntletTold", &Notes::GauntletTold},
    {"gauntletRank", &Notes::GauntletRank},
    {"gauntletPrize", &Notes::GauntletPrize},
    {"keep", &Notes::Keep},
    {"war", &Notes::War},
    {"events", &Notes::Events},
    {"quest", &Notes::ClanQuest},
    {"login", &Notes::Login},
    {"dailyGems", &Notes::DailyGems},
    {"video", &Notes::Video},
    {"messages", &Notes::Messages},
    {"told", &Notes::Told},
    {"packs", &Notes::Packs},
    {"dealt", &Notes::Dealt},
    {"purchase", &Notes::Purchase},
    {"dealtAt", &Notes::DealtAt},
    {"shelves", &Notes::Shelves},
    {"orders", &Notes::Orders},
    {"jobs", &Notes::Jobs},
    {"lent", &Notes::Lent},
    {"helped", &Notes::Helped},
    {"debts", &Notes::Debts},
    {"bought", &Notes::Bought},
    {"shelvesTold", &Notes::ShelvesTold},
    {"clan", &Notes::Clan},
    {"sharedWeeks", &Notes::SharedWeeks},
});

void Read(std::integral auto& value, const Json& saved) {
    value = std::remove_reference_t<decltype(value)>(saved.Int(value));
}

void Read(std::vector<std::string>& texts, const Json& saved) {
    for (const Json& text : saved.AsItems()) texts.push_back(text.Text());
}

void Read(std::set<std::string>& marks, const Json& saved) {
    for (const auto& [mark, isSet] : saved.AsMembers())
        if (!isSet.IsNull()) marks.insert(mark);
}

void Read(Json& document, const Json& saved) { document = saved; }

Json Write(std::integral auto value) { return std::int64_t(value); }

Json Write(const std::vector<std::string>& texts) { return Json::ListOf(texts); }

Json Write(const std::set<std::string>& marks) {
    Json saved = Json::Object();
    for (const std::string& mark : marks) saved[mark] = 1;
    return saved;
}

Json Write(const Json& document) { return document; }

bool IsAsEver(const Json& document, const Json&) { return document.IsNull(); }

template <class Value>
bool IsAsEver(const Value& value, const Value& first) {
    return value == first;
}

}  // namespace

Notes::Notes(const Json& saved) {
    for (const auto& [key, place] : Table)
        std::visit([&](const auto member) { Read(this->*member, saved[key]); }, place);
}

Json Notes::Save() const {
    static const Notes First{};
    Json saved = Json::Object();
    for (const auto& [key, place] : Table)
        std::visit(
            [&](const auto member) {
                if (!IsAsEver(this->*member, First.*member)) saved[key] = Write(this->*member);
            },
            place);
    return saved;
}

void Notes::Withdraw(const std::string& type) {
    Json::Items left = std::as_const(Messages).AsItems();
    std::erase_if(left, [&](const Json& message) { return message["t"].Text() == type; });
    Messages = left.empty() ? Json() : Json(std::move(left));
}
