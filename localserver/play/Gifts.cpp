#include "play/Gifts.h"

#include "battle/cards/CardList.h"
#include "play/Campaign.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/World.h"

#include <algorithm>
#include <utility>

namespace Gifts {

void Add(Request& request, const std::string& text, const Json& rewards) {
    Add(request, text, rewards, request.Now);
}

void Add(Request& request, const std::string& text, const Json& rewards, std::int64_t when) {
    Profile& player = request.Player;
    const int id = player.Gifts.empty() ? 1 : player.Gifts.rbegin()->first + 1;
    player.Gifts[id] = {.Text = text, .At = when, .Rewards = rewards};
    player.ChangedGifts.insert(id);
}

void AfterBattle(Request& request) {
    const int next = request.Player.Notes.Gifts + 1;
    const Json gift = request.Game.Campaign->GiftOfBattle(next);
    if (gift.IsNull()) return;
    request.Player.Notes.Gifts = next;
    Add(request, gift["text"].Text(), gift["rewards"]);
}

Json Since(const Request& request, int last) {
    Json gifts = Json::List();
    for (const auto& [id, gift] : request.Player.Gifts)
        if (id > last) gifts.Add(request.Game.Campaign->Gift(request.Player, id, request.Now));
    return gifts;
}

bool Hold(const Profile& player, int card) {
    return std::ranges::any_of(player.Gifts, [&](const auto& entry) {
        const ReceivedGift& gift = entry.second;
        for (std::size_t place = 0; place < gift.Rewards.Size(); ++place)
            if (gift.Rewards.At(place)["id"].Int() == card && !gift.IsTaken(place)) return true;
        return false;
    });
}

Json Claim(Request& request) {
    const Campaign& campaign = *request.Game.Campaign;
    Profile& player = request.Player;
    const int id = request.Int("rid"), place = request.Int("rslot");
    const auto gift = player.Gifts.find(id);
    const std::size_t places = gift == player.Gifts.end() ? 0 : gift->second.Rewards.Size();
    if (place < 0 || std::size_t(place) >= places || gift->second.IsTaken(std::size_t(place)))
        throw Refusal("CLAIM", "There is nothing to claim.");
    gift->second.Taken.resize(places);
    gift->second.Taken[std::size_t(place)] = 1;

    const Json reward = gift->second.Rewards.At(std::size_t(place));
    Json reply{{"rw", campaign.Gift(player, id, request.Now)}};
    const int card = int(reward["id"].Int());
    if (const Json& other = reward["instead"]; !other.IsNull() && player.CountOf(card) > 0) {
        // The client has already added the card, so it needs the true number.
        player.ChangedCards.insert(card);
        Rewards::Give(request, other);
        reply["rCard"] = request.Game.Cards->Record(int(other["id"].Int()), {int(other["n"].Int(1))});
    } else if (const Json inside = Rewards::Give(request, reward); !inside.IsNull()) {
        reply["ris"] = campaign.Rewards(inside);
    }
    return {{"rewardaction", reply}};
}

}  // namespace Gifts
