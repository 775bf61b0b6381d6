#include "play/Battles.h"

#include "battle/told/Fight.h"
#include "frame/World.h"
#include "play/Companies.h"
#include "play/Decks.h"
#include "play/ProfileTraveller.h"
#include "play/Request.h"

#include <optional>

namespace {

Json CannotLoad(const std::string& title, const std::string& text) {
    return {{"loadGameError", 1}, {"errorTitle", title}, {"errorText", text}};
}

// The battle that the request names.
bool IsRunning(const Request& request) {
    return std::as_const(request.Player.Battle)["occasion"]["battle"].Int(-1) == request.Int("gameid");
}

Tile ReadPlace(const std::string& text) { return text.empty() ? Tile{} : ReadTile(text); }

}  // namespace

namespace Battles {

Json Start(Request& request) {
    const int area = request.Int("area");
    if (!request.Game.Campaign.FindArea(request.Player, area))
        return CannotLoad("Unknown road", "Nobody has heard of this place yet.");
    const auto progress = request.Player.Areas.find(area);
    const int number = progress == request.Player.Areas.end() ? 1 : int(progress->second["won"].Int()) + 1;
    const Level* level = request.Game.Levels.Find(area, number);
    if (!level)
        return CannotLoad("The road is closed",
                          "Fallen trees block the way. Come back when they are cleared.");

    Occasion occasion;
    occasion.Battle = int(request.Player.Notes["battles"].Int()) + 1;
    occasion.Player = request.Player.UserID;
    occasion.Area = area;
    occasion.Level = number;
    occasion.Deck = request.Int("deckID");
    request.Player.Notes["battles"] = occasion.Battle;
    const Party party = Companies::OfDeck(request.Player, occasion.Deck, request.Game);
    Fight fight(request.Game.Rulebook, request.Game.Cards, *level, party, occasion,
                std::uint64_t(request.Player.UserID) << 32 | std::uint64_t(occasion.Battle));
    ProfileTraveller traveller(request, fight.Where());
    fight.Begin(traveller);
    request.Player.Battle = fight.Save();
    return fight.Load();
}

Json Load(Request& request) {
    if (!IsRunning(request)) return CannotLoad("This battle is over", "Nobody is left there.");
    return Fight(request.Game.Rulebook, request.Game.Cards, request.Player.Battle).Load();
}

Json Act(Request& request) {
    if (!IsRunning(request)) throw Refusal("BATTLE", "This battle is over.");
    const auto wish = ReadAction(request.Call);
    Fight fight(request.Game.Rulebook, request.Game.Cards, request.Player.Battle);
    ProfileTraveller traveller(request, fight.Where());
    const auto refuse = [](const std::optional<std::string>& reason) {
        if (reason) throw Refusal("BATTLE", *reason);
    };
    Json actions;
    if (const Order* order = std::get_if<Order>(&wish)) {
        refuse(fight.WhyNot(*order));
        actions = fight.Do(*order, traveller);
    } else {
        const Answer& answer = std::get<Answer>(wish);
        refuse(fight.WhyNot(answer, traveller));
        actions = fight.Do(answer, traveller);
    }
    request.Player.Battle = fight.IsClosed() ? Json() : fight.Save();
    return {{"actions", actions}};
}

Json Cancel(Request& request) {
    if (IsRunning(request)) request.Player.Battle = {};
    return {{"cancelGameID", request.Int("gameid")}};
}

std::variant<Order, Answer> ReadAction(const Call& call) {
    if (call.Int("aCount") != 1) throw Refusal("BATTLE", "One order at a time.");
    const std::string kind = call.Text("A0t");
    if (call.Has("A0blockid")) {
        Answer answer{.Question = call.Int("A0blockid"), .Number = call.Int("A0number", 1)};
        for (const char* key : {"A0oc", "A0cardid", "A0res", "A0rUserID", "A0claim", "A0s"})
            if (call.Has(key)) answer.Choice = call.Int(key);
        answer.IsDone = call.Int("A0d") == 1;
        return answer;
    }
    Order order{.Unit = call.Int("A0hid"), .Card = call.Int("A0cid"), .Target = call.Int("A0tid", -1)};
    order.Steps = call.Text("A0moves");
    order.At = ReadPlace(call.Text(kind == "mv" ? "A0ep" : "A0tpos"));
    if (call.Has("A0dc")) order.Discards = ReadNumbers(call.Text("A0dc"));
    if (kind == "mv")
        order.Does = Order::Kind::Move;
    else if (kind == "atk")
        order.Does = call.Text("A0at") == "r" ? Order::Kind::Shot : Order::Kind::Melee;
    else if (kind == "plc")
        order.Does = Order::Kind::Card;
    else if (kind != "eti")
        throw Refusal("BATTLE", "Nobody understands this order.");
    return order;
}

}  // namespace Battles
