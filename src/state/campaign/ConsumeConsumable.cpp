/*
 * Checks that a card can be used up by the player, then sends a payment order naming the card and,
 * where they apply, the hero and the battle. The campaign gives up the copy locally as part of
 * sending, and a refusal brings it back before anyone is told.
 */
#include "state/campaign/ConsumeConsumable.h"

#include "engine/core/Log.h"
#include "net/connector/VaneConnector.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/upward/Records.h"

#include <utility>

void ConsumeConsumable(int32_t id, VanePackage::Function success, VanePackage::Function error, int32_t hero,
                       int32_t game) {
    ServerCampaign* campaign = Records::Campaign();
    const std::shared_ptr<ServerCard> card = campaign ? campaign->GetCard(id, false) : nullptr;
    if (!card) return engine::LogError("Consume: Card invalid");
    if (card->Number < 1) return engine::LogError("Consume: Card number too low");
    if (card->MainType != CardMainType::Consumable || card->SubType != CardSubType::Misc)
        return engine::LogError("Consume: Invalid card type");
    const bool forHero = card->HasMod("hero");
    // `hero` counts only for cards with the "hero" mod; for others it is neither checked nor sent.
    if (forHero && !campaign->GetServerHero(hero)) return engine::LogError("Consume: No hero selected");

    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "consume");
    package->AddValue("t", "consume");
    package->AddValue("id", id);
    if (forHero) package->AddValue("heroid", hero);
    // Battle 0 is sent too; only negative numbers mean no battle.
    if (game >= 0) package->AddValue("gameid", game);
    package->CallbackSuccess = std::move(success);
    package->CallbackError = [error = std::move(error)](VanePackage& refused) {
        // Comes first, so that `error` or the banner meets a campaign that has its copy back.
        refused.DoRollback();
        error ? error(refused) : VaneConnector::ShowError(refused);
    };
    // Takes the copy away before the answer, so that a second tap can't use it again.
    Records::Instance->Send(package, [&] {
        // The two numbers must stay opposite: a refusal adds back exactly what is taken here.
        campaign->AddCard(id, -1);
        package->AddRollbackCard(id, 1);
    });
}
