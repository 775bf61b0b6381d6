// The player's cards and decks: how many, which are new, and what decks lack.
#include "engine/data/Preferences.h"
#include "foundation/device/SaveObject.h"
#include "foundation/text/Util.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"

#include <algorithm>

namespace {

// A further copy counts as new if the player had fewer copies than this.
constexpr int32_t ManyAbilities = 4, ManyOthers = 1;

// The user's id is part of the name, so accounts that share a device keep separate records.
std::string CardsRecord() { return "cards" + std::to_string(VaneNetwork::GetUserID()); }
std::string DecksRecord() { return "decks" + std::to_string(VaneNetwork::GetUserID()); }
DateTime Date(engine::Clock::Ticks utc) { return {utc, DateTime::Kind::Utc}; }

}  // namespace

// ---- cards ------------------------------------------------------------------------------------------------

std::shared_ptr<ServerCard> ServerCampaign::GetCard(int32_t id, bool ownedOnly) const {
    // An entry in `Cards` wins over the catalogue, even at 0 copies. With `ownedOnly` the result
    // is null if there is no entry.
    const auto owned = Cards.Get(id);
    return owned || ownedOnly ? owned : ServerCard::StandardCards.Get(id);
}

int32_t ServerCampaign::GetCardCount(int32_t id) const {
    const auto card = Cards.Get(id);
    return card ? card->Number : 0;
}

std::shared_ptr<ServerCard> ServerCampaign::AddCard(int32_t id, int32_t change) {
    auto card = Cards.Get(id);
    if (card) card->Number += change;
    return card;
}

std::shared_ptr<ServerCard> ServerCampaign::AddCard(const ServerCard& card, int32_t change) {
    // The table gets an object of its own, so later changes of the owned number do not touch the
    // caller's card.
    if (!Cards.Has(card.CardID)) Cards.Set(card.CardID, std::make_shared<ServerCard>(card, false));
    return AddCard(card.CardID, change);
}

int32_t ServerCampaign::GetCardCountMaxInDeck(int32_t card) const {
    int32_t most = 0;
    for (const auto& [id, deck] : Decks) most = std::max(most, deck->GetCardNumber(card));
    return most;
}

void ServerCampaign::UpdateCardDeckUseCounts() {
    // `use` can only raise a count, so without this reset a card taken out of its decks would keep
    // its old one.
    for (const auto& [id, card] : Cards) card->UsedInDecks = 0;
    const auto use = [this](int32_t id, const ServerDeck& deck) {
        // Takes the highest number in a single deck, not the sum, because decks share copies: 2 in
        // one deck and 3 in another give 3. Ids without an entry in `Cards` are skipped.
        if (const auto card = Cards.Get(id))
            card->UsedInDecks = std::max(card->UsedInDecks, deck.GetCardNumber(id));
    };
    for (const auto& [number, deck] : Decks) {
        for (const auto& [id, copies] : deck->CardIDs) use(id, *deck);
        for (const auto& [slot, worn] : deck->HeroEquipment)
            for (int place = 0; place < ServerHeroEquipment::Places; ++place)
                use(worn.GetCardID(place), *deck);
    }
}

RecordList<ServerCard> ServerCampaign::UpdateCardsBaseData(const engine::Json& cards) {
    return JSONSerializable::UpdateFromJSON(Cards, cards, {"onlyBaseData"});
}

// ---- decks ------------------------------------------------------------------------------------------------

void ServerCampaign::UpdateDeckCardsShort(const engine::Json& changes) {
    for (const engine::Json& change : changes.Elements())
        if (const auto deck = Decks.Get(change["did"].Int())) {
            // `nn` is the new number of copies in the deck, not a difference.
            deck->SetCardNumber(change["cid"].Int(), change["nn"].Int());
            DeckEdits.Learn(*deck);
        }
}

void ServerCampaign::FitDecks(int32_t card) {
    const int32_t owned = GetCardCount(card);
    for (const auto& [id, deck] : Decks) {
        // Only lowers numbers: with 2 copies owned, a deck with 3 goes down to 2 and a deck with 1
        // stays as it is. The owned number must be up to date before the call.
        if (deck->CardIDs.Get(card) <= owned) continue;
        deck->SetCardNumber(card, owned);
        DeckEdits.Learn(*deck);
    }
}

// Builds a new deck from the weakest source to the strongest: the old deck, then the order, then
// the answer. Each step overwrites the one before, so their sequence matters. The new object
// replaces the old one in `Decks`; a pointer obtained earlier still refers to the old deck.
std::shared_ptr<ServerDeck> ServerCampaign::UpdateDeckFull(const engine::Json& node, const VanePackage* order,
                                                           const std::string& prefix) {
    const auto sent = [&](const std::string& key) {
        return order ? order->QueryValues().Find(prefix + key) : nullptr;
    };
    auto deck = std::make_shared<ServerDeck>();
    if (const std::string* id = sent("deckID")) deck->DeckID = Util::ToInt(*id);
    // The answer's id goes first; the order's id serves when the answer has none.
    const auto old = Decks.Get(node.Has("ID") ? node["ID"].Int() : deck->DeckID);
    if (old) deck->CardIDs = old->CardIDs;
    if (const std::string* cards = sent("cards")) deck->ReadCards(*cards, ',');
    deck->UpdateFromJSON(node);
    // Equipment is settled slot by slot after the answer is read. If the order sent only `heq1`,
    // slot 1 changes and the other slots keep what the old deck had.
    if (!node.Has("heq")) {
        if (old) deck->HeroEquipment = old->HeroEquipment;
        for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot)
            if (const std::string* worn = sent("heq" + std::to_string(slot)))
                deck->HeroEquipment.Set(slot, ServerHeroEquipment::Read(*worn));
    }
    // The new object knows nothing of earlier viewing, so the date is carried over; otherwise
    // cards already seen could count as news again.
    if (old) deck->LastViewed = old->LastViewed;
    Decks.Set(deck->DeckID, deck);
    DeckEdits.Learn(*deck);
    // Both updates walk `Decks`, so the new deck must be in the table by now. The event comes
    // last, so that listeners find finished counts and marks.
    UpdateCardDeckUseCounts();
    UpdateDeckNewCards();
    ServerDeckUpdated.Raise();
    return deck;
}

RecordList<ServerDeck> ServerCampaign::ValidDecks() const {
    RecordList<ServerDeck> valid;
    for (const auto& [id, deck] : Decks)
        if (deck->Valid) valid.push_back(deck);
    return valid;
}

void ServerCampaign::MarkDeckAsViewed(int32_t viewed) {
    SaveObject record(DecksRecord());
    // The date of each deck is written, viewed now or not, so that `UpdateDeckNewCards` can
    // restore them all on the first update.
    for (const auto& [id, deck] : Decks) {
        if (viewed == -1 || viewed == id) deck->MarkAsViewed();
        record.SetDateTime("d" + std::to_string(id), Date(deck->LastViewed));
    }
    record.Save();
    engine::DevicePreferences().Save();
    // The marks depend on `LastViewed`, so they are worked out again at once.
    UpdateDeckNewCards();
}

// ---- new cards --------------------------------------------------------------------------------------------

const ServerCampaign::Group* ServerCampaign::GroupOf(const ServerCard& card) {
    using Self = ServerCampaign;
    // Pointers to members let `NoteNewCard` and `UpdateCardCountsByClass` handle the three kinds
    // with the same code.
    static const Group Abilities{&Self::LastNewByClass, &Self::CardCountByClass},
        Weapons{&Self::LastNewWeaponByClass, &Self::CardWeaponCountByClass},
        Armour{&Self::LastNewArmorByClass, &Self::CardArmorCountByClass};
    switch (card.Type) {
        case ServerCard::CardType::Ability:
            return &Abilities;
        case ServerCard::CardType::EquipmentWeapon:
            return &Weapons;
        case ServerCard::CardType::EquipmentArmor:
        // Other equipment shares the tables of armour, so the armour dates and counts cover both.
        case ServerCard::CardType::EquipmentOther:
            return &Armour;
        default:
            return nullptr;
    }
}

void ServerCampaign::ClearLastNewByClass() {
    for (const HeroClass hero : engine::EnumValues<HeroClass>())
        for (Dates* dates : {&LastNewByClass, &LastNewWeaponByClass, &LastNewArmorByClass})
            dates->Set(hero, 0);
}

void ServerCampaign::NoteNewCard(const ServerCard& card) {
    if (const Group* group = GroupOf(card)) {
        engine::Clock::Ticks& latest = (this->*group->News)[card.Class];
        // Keeps the later date, whatever the order of calls. As a date can never fall here, a
        // rebuild has to start with `ClearLastNewByClass`.
        latest = std::max(latest, card.LastNew);
    }
}

// Reads back what `TrackNewCards` saved: `lnc` for the latest date and, for card 17, `c17`.
// `Cards` must be filled first, as only its entries are looked up.
void ServerCampaign::RestoreNewCards() {
    const auto record = SaveObject::Load(CardsRecord());
    if (!record) return;
    LastNewCards = record->GetDateTime("lnc").Ticks;
    for (const auto& [id, card] : Cards) {
        const engine::Clock::Ticks date = record->GetDateTime("c" + std::to_string(id)).Ticks;
        // No usable date was saved, so the card does not become new.
        if (date <= 0) continue;
        card->New = true;
        card->LastNew = date;
        NoteNewCard(*card);
    }
}

void ServerCampaign::TrackNewCards(const RecordList<ServerCard>& updated) {
    // On the first update the whole collection arrives at once and would look new, so the saved
    // marks are used instead.
    if (_firstUpdate) return RestoreNewCards();
    const engine::Clock::Ticks now = engine::Clock::UtcNow();
    bool found = false;
    for (const auto& card : updated) {
        const int32_t many = card->Type == ServerCard::CardType::Ability ? ManyAbilities : ManyOthers;
        // An ability that goes from 3 to 4 copies is new, but from 4 to 5 it is not. Other cards
        // are new only when the first copy comes. Only the server's numbers count here, not
        // changes made ahead of it.
        if (card->ServerNumber <= card->ServerOldNumber || card->ServerOldNumber >= many) continue;
        card->New = found = true;
        card->LastNew = now;
    }
    if (!found) return;
    ClearLastNewByClass();
    LastNewCards = now;
    SaveObject record(CardsRecord());
    record.SetDateTime("lnc", Date(now));
    // Goes through all cards still marked as new, not just the updated ones, because both the
    // record and the cleared dates by class are built afresh.
    for (const auto& [id, card] : Cards) {
        if (!card->New) continue;
        record.SetDateTime("c" + std::to_string(id), Date(card->LastNew));
        NoteNewCard(*card);
    }
    record.Save();
    engine::DevicePreferences().Save();
}

void ServerCampaign::UpdateCardCountsByClass() {
    for (const HeroClass hero : engine::EnumValues<HeroClass>())
        for (Counts* counts : {&CardCountByClass, &CardWeaponCountByClass, &CardArmorCountByClass})
            counts->Set(hero, 0);
    // Each card adds 1, whether the player has 1 copy or 5; entries at 0 copies add nothing.
    for (const auto& [id, card] : Cards)
        if (const Group* group = card->Number > 0 ? GroupOf(*card) : nullptr)
            ++(this->*group->Count)[card->Class];
}

void ServerCampaign::UpdateDeckNewCards() {
    // Saved dates must be in place before the decks are marked below, since a deck judges news by
    // them.
    if (_firstUpdate)
        if (const auto record = SaveObject::Load(DecksRecord()))
            for (const auto& [id, deck] : Decks)
                if (const auto date = record->GetDateTime("d" + std::to_string(id)).Ticks; date > 0)
                    deck->LastViewed = date;
    for (const auto& [id, deck] : Decks) {
        deck->ResetNewCards();
        // Decks above `DecksAvailable` or with fewer than two classes lose their old marks and get
        // no new ones.
        if (id <= DecksAvailable && deck->Classes.size() >= 2) MarkDeck(*deck);
    }
}

// New cards count as news for a deck only if they can be added to it.
void ServerCampaign::MarkDeck(ServerDeck& deck) const {
    for (const auto& [id, card] : Cards) {
        if (!deck.IsNews(*card) || !deck.Classes.Has(card->Class)) continue;
        if (card->Type == ServerCard::CardType::Ability) {
            if (deck.CanAddCard(*card)) deck.MarkNewCards(card->Class);
        } else if (GroupOf(*card)) {
            // One hero slot that can take the card is enough to mark its class.
            for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot)
                if (deck.CanAddEquipmentCard(*card, slot)) deck.MarkNewEquipment(card->Class);
        }
    }
    // A class of the deck without any cards is flagged only if the player owns abilities of that
    // class that could fill it.
    for (const auto& [hero, count] : deck.Classes) {
        if (count == 0 && hero != HeroClass::All && CardCountByClass.Get(hero) > 0) deck.EmptyCards = true;
    }
    // Place 0 is checked against the weapons owned and place 1 against armour, for the class of
    // the hero in that slot.
    for (const auto& [slot, hero] : deck.Heroes)
        if ((deck.GetHeroEquipmentID(slot, 0) == 0 && CardWeaponCountByClass.Get(hero->Class) > 0) ||
            (deck.GetHeroEquipmentID(slot, 1) == 0 && CardArmorCountByClass.Get(hero->Class) > 0))
            deck.EmptyEquipment = true;
}
