#include "play/Packs.h"

#include "battle/Reward.h"
#include "battle/cards/CardList.h"
#include "play/Decks.h"
#include "play/HeroList.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/World.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <utility>

namespace {

constexpr int Rarities = 5, PerCent = 100;

bool Fits(const CardList::Card& card, const std::string& type) {
    if (!card.IsFound()) return false;
    return type == "e" ? card.IsWorn() : card.Type == ReadCardType(type);
}

// A card of this rarity, if possible one that the pack does not have yet.
int Draw(Request& request, const std::string& type, int rarity, const std::set<int>& drawn) {
    std::vector<int> cards;
    // If this rarity has no cards of the type, a lower one is used.
    for (; cards.empty() && rarity >= 0; --rarity)
        for (const auto& [id, card] : request.Game.Cards->All())
            if (card.Rarity == rarity && Fits(card, type)) cards.push_back(id);
    std::vector<int> others;
    std::ranges::copy_if(cards, std::back_inserter(others), [&](int id) { return !drawn.contains(id); });
    return Packs::Choose(request, others.empty() ? cards : others);
}

bool IsUseful(const Request& request, int id) {
    constexpr int MostWorn = 1;
    const Profile& player = request.Player;
    const CardList::Card& card = *request.Game.Cards->Find(id);
    const auto isOfClass = [&](const auto& hero) {
        return request.Game.Heroes->ClassOf(hero.first) == card.Class;
    };
    return player.CountOf(id) < (card.IsWorn() ? MostWorn : MostInDeck(card)) &&
           (card.Class == "x" || std::ranges::any_of(player.Heroes, isOfClass));
}

// "rates" has the percentage for each rarity, from "1" for the most common cards.
int RollRarity(Profile& player, const Json& rates) {
    int roll = player.Roll(PerCent);
    for (int rarity = Rarities - 1; rarity > 0; --rarity) {
        roll -= int(rates[std::to_string(rarity + 1)].Int());
        if (roll < 0) return rarity;
    }
    return 0;
}

// Counts the packs until a card of each rarity in `streaks` is sure to come. Returns the rarity of this
// pack's best card. `streaks` numbers the rarities from "0", but "rates" from "1".
int CountDown(Profile& player, const std::string& kind, const Json& streaks, int best) {
    std::map<std::string, int>& left = player.Notes.Packs[kind];
    for (const auto& [rarity, packs] : streaks.AsMembers())
        if (left.try_emplace(rarity, int(packs.Int())).first->second <= 1)
            best = std::max(best, std::stoi(rarity));
    for (const auto& [rarity, packs] : streaks.AsMembers())
        left[rarity] = best >= std::stoi(rarity) ? int(packs.Int()) : left[rarity] - 1;
    return best;
}

}  // namespace

namespace Packs {

Json Open(Request& request, const std::string& kind) {
    const Json& pack = request.Game.Rules["shopinfo"][kind];
    if (pack.IsNull()) throw Refusal("STORE", "The Shop does not sell this pack.");
    Profile& player = request.Player;
    const int least = int(pack["least"].Int());
    const int best = CountDown(player, kind, pack["streak"], RollRarity(player, pack["rates"]));
    Json cards = Json::List();
    std::set<int> drawn;
    for (int place = int(pack["cards"].Int()); place > 0; --place) {
        // The best card comes last.
        const int rarity = place == 1 ? best : std::clamp(player.Roll(3) / 2, least, best);
        const int id = Draw(request, pack["type"].Text(), rarity, drawn);
        drawn.insert(id);
        const Json reward{{"t", "card"}, {"id", id}, {"n", 1}};
        Rewards::Give(request, reward);
        cards.Add(reward);
        NoteDealt(request, reward);
    }
    return cards;
}

void NoteDealt(Request& request, const Json& reward) {
    const Reward own(reward);
    std::vector<std::string>& dealt = request.Player.Notes.Dealt;
    request.Player.Notes.DealtAt = request.Now;
    switch (own.Is) {
        case Reward::Kind::Card:
            if (const CardList::Card* card = request.Game.Cards->Find(own.ID))
                dealt.insert(dealt.end(), std::size_t(own.Number), card->Values["name"].Text());
            break;
        case Reward::Kind::Gold:
        case Reward::Kind::Gems:
            dealt.push_back(std::to_string(own.Number) + " " + CodeOf(own.Is));
            break;
        // What was in a pack or a crate is noted when it is opened.
        case Reward::Kind::Pack:
        case Reward::Kind::Crate:
        case Reward::Kind::Hero:
        case Reward::Kind::WarTokens:
        case Reward::Kind::None:
            break;
    }
}

std::string TakeDealt(Profile& player) {
    std::map<std::string, int> copies;
    for (const std::string& name : std::exchange(player.Notes.Dealt, {})) ++copies[name];
    std::string names;  // joined by ";", as some names have a comma
    for (const auto& [name, number] : copies)
        names += (names.empty() ? "" : "; ") + name + (number > 1 ? " (" + std::to_string(number) + ")" : "");
    return names;
}

void TellUnseen(Profile& player) {
    const auto tell = [&](const char* title, const std::string& text) {
        if (!text.empty()) player.Notes.Messages.Add({{"t", "pack"}, {"tl", title}, {"txt", text}});
    };
    tell("Cards you received", TakeDealt(player));
    std::string bought;
    for (const std::string& line : std::exchange(player.Notes.Purchase, {}))
        bought += (bought.empty() ? "" : "\n") + line;
    tell("Purchase", bought);
}

void NoteSeen(Request& request, bool goesOn) {
    Notes& notes = request.Player.Notes;
    if (!goesOn && request.Call.Int("seen", -1) < notes.DealtAt) return;
    notes.Dealt.clear();
    notes.Purchase.clear();
}

Json OpenCrate(Request& request, const Json& crate) {
    Json goods = Json::List();
    for (const Json& slot : crate["slots"].AsItems()) {
        int roll = request.Player.Roll(PerCent);
        for (const Json& good : slot.AsItems()) {
            roll -= int(good["o"].Int(PerCent));
            if (roll >= 0) continue;
            goods.Add(good);
            for (const Json& inside : Rewards::Give(request, good).AsItems()) goods.Add(inside);
            NoteDealt(request, good);
            break;
        }
    }
    return goods;
}

int Choose(Request& request, const std::vector<int>& cards) {
    std::vector<int> useful;
    std::ranges::copy_if(cards, std::back_inserter(useful), [&](int id) { return IsUseful(request, id); });
    const std::vector<int>& offered = useful.empty() ? cards : useful;
    return offered.empty() ? 0 : offered[std::size_t(request.Player.Roll(int(offered.size())))];
}

}  // namespace Packs
