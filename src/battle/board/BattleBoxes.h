#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class GameHero;
class ServerCard;
class VanePackage;

// The boxes in which a battle asks the player. Without screens the battle takes the first card, pays no
// price, and goes on in the next frame.
class BattleBoxes : public engine::Upward<BattleBoxes> {
  public:
    using Callback = std::function<void()>;
    using Cards = RecordList<ServerCard>;
    using CardPointer = std::shared_ptr<ServerCard>;

    virtual ~BattleBoxes() = default;

    // ---- one card of many ----
    struct CardPick {
        Cards Offered{};
        std::string Title{}, Text{}, NoCardsMessage{};
        bool ShowNumbers = false;    // also shows how many of each card the player owns
        std::optional<bool> Clan{};  // set if these are cards of clan members; false: the player has no clan
        std::string TextLeft{}, TextRight{}, TextCancel{};
        bool AllowSkip = true;
        Callback FindClan{};  // called if the player goes to look for a clan: PickCard gives no answer then
    };
    virtual void PickCard(const CardPick& pick,
                          std::function<void(const CardPointer&)> picked);  // no card: the player has skipped
    virtual void HidePick() {}  // closes the list, since its question is over
    // Tells that the cards of the player's clan could not be loaded, and why, if `reason` is not empty.
    // `answered` gets true to load them again, false to fight without a clan's card.
    virtual void AskClanAgain(const std::string& reason, std::function<void(bool)> answered);

    // ---- prices ----
    struct Price {
        std::string Title{}, Text{};
        int32_t Gems = 0;
    };
    // `answered` gets true if the player pays: the box then stays open until HidePay, and may answer again.
    // It gets false if he declines, which closes the box.
    virtual void Pay(const Price&, std::function<void(bool)> answered);
    virtual void HidePay() {}
    virtual void BuyGems(int32_t /*amount*/) {}

    // ---- what is shown until the player has seen it ----
    struct Shuffle {
        int32_t DeckSize = 0, DeckSizeReq = 0;
        Cards Added{};
    };
    virtual void ShuffleDeck(const Shuffle&, Callback done);
    struct WarIntro {
        std::string Defender{};  // the defender's name
        std::vector<engine::Ref<GameHero>> Heroes{};
        Cards Defence{};
    };
    virtual void ShowWarIntro(const WarIntro&, Callback done);
    virtual void ShowTips(const std::vector<std::string>& tips, Callback done);

    // ---- the merchant; his shop stays open from one purchase to the next ----
    struct Purchase {
        int32_t Slot = 0;
        CardPointer Card{};
        int32_t Number = 1;
        std::shared_ptr<VanePackage> Paid{};  // notes what the player gets back if the purchase is refused
    };
    struct Shop {
        Cards Offered{};
        std::string Title{}, Subtitle{}, Text{};
        int32_t PayCardID = -1;  // the card that the player pays with; -1: he pays with money
        std::string PayCardImage{}, PayCardErrorTitle{}, PayCardErrorMessage{};
        std::function<void(const Purchase&)> Buy{};
        Callback Done{};
    };
    virtual void ShowShop(const Shop&);
    virtual void HideShop() {}  // called when the battle goes on without the merchant
    virtual bool IsShopOpen() const { return false; }
    virtual void ShopBought(int32_t /*slot*/, const Cards& /*stock*/) {}
    virtual void ShopRefused(const Purchase&, VanePackage&) {}  // takes the purchase back
    // Sets whether the player may buy, and whether he may leave: neither while the server handles a purchase.
    virtual void EnableShop(bool /*buying*/, bool /*leaving*/) {}

    // ---- loot ----
    virtual void OpenPack() {}  // shows a closed pack, until ShowPackCards brings its cards
    virtual void ShowPackCards(const Cards&, Callback done);
    virtual void HidePack() {}
};
