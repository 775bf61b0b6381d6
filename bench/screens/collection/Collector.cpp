/*
 * Builds a player with three heroes and as many cards as asked for, and measures frames and single
 * actions in wall-clock time. MakePlayer sets up the hub and its campaign, and the caller then
 * puts a table from MakeCards into that campaign. Frames moves the world on in steps of 0.02
 * seconds, and a measured frame is one such step with its drawing.
 */
#include "screens/collection/Collector.h"

#include "engine/core/World.h"
#include "engine/render/Stage.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <limits>

namespace collector {

void Frames(int count) {
    for (int i = 0; i < count; ++i) engine::World::Instance().Frame(0.02);
}

double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

ServerCampaign& MakePlayer() {
    engine::Object& object = engine::Object::Create("Hub");
    object.SetActive(false);
    auto& hub = object.Add<Quillvane::GameManager>();
    hub.ServerRules = std::make_shared<ServerRules>();
    hub.ServerRules->DeckSizeMaximum = 50;
    ServerCampaign& player = object.Add<ServerCampaign>();
    hub.ServerCampaign = &player;
    hub.MakeCurrent();
    for (const HeroClass heroClass : {HeroClass::Fighter, HeroClass::Mage, HeroClass::Rogue}) {
        const auto hero = std::make_shared<ServerHero>();
        // The IDs follow the size of the table: fighter 1, mage 2, rogue 3.
        hero->HeroID = static_cast<int32_t>(player.Heroes.size()) + 1;
        hero->Class = heroClass;
        player.Heroes.Set(hero->HeroID, hero);
    }
    return player;
}

RecordTable<ServerCard> MakeCards(int count) {
    constexpr std::array Classes{HeroClass::Fighter, HeroClass::Mage, HeroClass::Rogue, HeroClass::All};
    RecordTable<ServerCard> cards;
    for (int i = 1; i <= count; ++i) {
        const auto card = std::make_shared<ServerCard>(ServerCard::CardType::Ability);
        card->MainType = CardMainType::Ability;
        card->SubType = CardSubType::Ability;
        card->CardID = i;
        // Since 5003 is prime and does not divide 7919, the names differ for up to 5,002 cards and
        // come in no sorted order: 1 gives 2916, 2 gives 829, 3 gives 3745.
        card->Name = fmt::format("Rain of {} Reeds", i * 7919 % 5003);
        card->Text = "+4 damage.";
        // Card 1 goes to the mage, 2 to the rogue, 3 to All, 4 to the fighter, and so on in turn.
        card->Class = Classes[static_cast<size_t>(i) % Classes.size()];
        card->Power = i % 5;
        card->Number = 4;
        cards.Set(i, card);
    }
    return cards;
}

double SecondsOfAFrame(engine::RenderTarget& target) {
    constexpr int Attempts = 10;
    double best = std::numeric_limits<double>::max();
    for (int i = 0; i < Attempts; ++i)
        best = std::min(best, Seconds([&] {
                            Frames(1);
                            engine::Stage::Instance().DrawScreen(target);
                            target.Read();
                        }));
    return best;
}

}  // namespace collector
