/*
 * Fills one row of a list with a quest and claims the quest's reward. DoSetDisplayObject stores
 * the quest, and RefreshDisplayObject redraws the whole row from it, so a change to the quest has
 * to be followed by another refresh. ClickClaim sends a payment package, books the reward locally
 * through the function it hands to Send, and redraws the row. The callbacks then show the cards of
 * a pack, or roll back both package and quest after a refusal. They hold the quest itself, because
 * the row may be gone or show another quest by then.
 */
#include "screens/campaign/ListItemQuest.h"

#include "cards/face/CardScreenGrabber.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "net/connector/VaneConnector.h"
#include "screens/campaign/ModalCrateContent.h"
#include "screens/shared/ModalCardDisplay.h"
#include "screens/shared/PackCards.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/upward/CurrencyBar.h"

#include <cctype>

AUTHORED(ListItemQuest, Component, Background, Titlebanner, Title, Text, ContentProgress, ProgressBar,
         ProgressLabel, StarsContainer, StarIcons, RewardContent, RewardCountContent, CoinIcon, GemIcon,
         RewardCountLabel, RewardClaimedLabel, CardIcon, ItemImage, ItemImageEq, ItemImageLevel,
         RewardInfoButton, ButtonClaim, BackgroundDaily, BackgroundAchievement, BannerStandard,
         BannerHighlight, BackgroundColorDaily, BackgroundColorAchievement, StarColorDim, StarColorGlow,
         ClickClaim, ClickReward);

using CardType = ServerCard::CardType;
using QuestType = ServerQuest::QuestType;
using Quillvane::GameManager;

namespace {

constexpr const char* SummaryOfDay = "0";
constexpr glm::vec4 BesideItem{15, 35, 0, 0};  // margins of the label with the number of copies

// Also switches the image on, because RefreshReward has hidden all four pictures before one is
// chosen.
void ShowPicture(engine::Image& image, std::shared_ptr<engine::Sprite> sprite) {
    image.SetSprite(std::move(sprite));
    image.Host().SetActive(true);
}

}  // namespace

// ---- what it shows ----------------------------------------------------------------------------------------

void ListItemQuest::DoSetDisplayObject(const ListObject& object, int) {
    Quest = object.As<ServerQuest>();
    RefreshDisplayObject();
}

void ListItemQuest::RefreshDisplayObject() {
    // Without a quest the row keeps the look it had.
    if (!Quest) return;
    RefreshLook();
    RefreshProgress();
    RefreshStars();
    // Progress and claim button exclude each other. A row without a button shows neither while a
    // reward is waiting.
    ContentProgress->SetActive(!Quest->UnclaimedRewards);
    if (ButtonClaim) {
        ButtonClaim->SetActive(Quest->UnclaimedRewards);
        if (Quest->UnclaimedRewards) ButtonClaim->SetEnabled(true, true);
    }
    RefreshReward();
}

void ListItemQuest::RefreshLook() {
    // Only these two types set a background; for any other type, sprite and colour stay as they
    // are.
    if (Background && Quest->Type == QuestType::Daily) {
        Background->SetSprite(BackgroundDaily);
        Background->SetColor(BackgroundColorDaily);
    } else if (Background && Quest->Type == QuestType::Achievement) {
        Background->SetSprite(BackgroundAchievement);
        Background->SetColor(BackgroundColorAchievement);
    }
    // Both tests are needed: an achievement with the ID "0" keeps the standard title and banner.
    const bool isSummary = Quest->Type == QuestType::Daily && Quest->ID == SummaryOfDay;
    if (Title) {
        // Without a config the title keeps its material, but the text is still set.
        if (const GameConfig* config = GameConfig::Instance.Get())
            Title->SetMaterial(isSummary ? config->TitleFontPresetGold : config->TitleFontPreset);
        Title->SetText(Quest->Title);
    }
    if (Titlebanner) {
        Titlebanner->SetSprite(isSummary ? BannerHighlight : BannerStandard);
        Titlebanner->Host().SetActive(!Quest->Title.empty());
    }
    Text->SetText(Quest->Text);
}

void ListItemQuest::RefreshProgress() {
    const int32_t target = Quest->ProgressTarget;
    // A target of 0 would divide by zero, so it counts as no progress. The casts keep the
    // fraction: 3 of 4 gives 0.75. Nothing is clamped here, so 5 of 4 hands 1.25 to the bar.
    const float part = target == 0 ? 0 : static_cast<float>(Quest->Progress) / static_cast<float>(target);
    if (ProgressBar) {
        ProgressBar->SetValue(part);
        ProgressBar->Fill->SetActive(part > 0);
    }
    ProgressLabel->SetText(Util::ToGUI(Quest->Progress) + " / " + Util::ToGUI(target));
}

void ListItemQuest::RefreshStars() {
    if (!StarsContainer) return;
    StarsContainer->SetActive(Quest->Type != QuestType::Daily);
    // The icons are the tiers in order, counted from 0. With 5 icons, 3 tiers and 1 completed,
    // icon 0 glows, icons 1 and 2 are dim, and 3 and 4 are hidden. Tiers beyond the last icon are
    // not shown.
    for (size_t i = 0; i < StarIcons.size(); ++i) {
        const auto tier = static_cast<int32_t>(i);
        StarIcons[i]->Host().SetActive(tier < Quest->CompletionTiers);
        StarIcons[i]->SetColor(tier < Quest->Completed ? StarColorGlow : StarColorDim);
    }
}

// Hides every part first, since the row may have shown another kind of reward, and then switches
// on just those that fit this one.
void ListItemQuest::RefreshReward() {
    for (const Part& part : {RewardCountContent, GemIcon, CoinIcon, RewardClaimedLabel, RewardInfoButton})
        part->SetActive(false);
    for (const ImagePart& image : {CardIcon, ItemImage, ItemImageEq, ItemImageLevel})
        image->Host().SetActive(false);
    // ShowItem may have moved the label beside a picture; gems and gold need it back in place.
    RewardCountLabel->SetMargins({0, 0, 0, 0});
    const ServerCard* reward = Quest->Reward.get();
    // A quest without a reward card is shown as claimed.
    if (!reward) return RewardClaimedLabel->SetActive(true);
    if (reward->Type == CardType::Gems || reward->Type == CardType::Gold) {
        (reward->Type == CardType::Gems ? GemIcon : CoinIcon)->SetActive(true);
        return ShowCount(Util::ToGUI(reward->TextNumberValue));
    }
    // The info button appears for the same rewards to which ClickReward responds: all but gems and
    // gold.
    RewardInfoButton->SetActive(true);
    if (reward->Type == CardType::Ability)
        ShowPicture(*CardIcon, CardScreenGrabber::Instance->GetCardSprite(*reward));
    else if (reward->Type == CardType::Pack)  // the same picture as in the shop
        ShowPicture(*CardIcon, CardConfig::Instance->GetPackPicture(reward->Text));
    else
        ShowItem();
}

// Needs a reward, which RefreshReward has checked before the call. The subtype is tested first;
// main type and type matter only if it is none of the three named here.
void ListItemQuest::ShowItem() {
    const ServerCard& reward = *Quest->Reward;
    if (reward.SubType == CardSubType::Level)
        ShowPicture(*ItemImageLevel, EffectConfig::GetLevelSprite(reward.Image));
    else if (reward.SubType == CardSubType::Ally)
        ShowPicture(*ItemImageEq, EffectConfig::GetAllySprite(reward.Image));
    else if (reward.SubType == CardSubType::Landmark)
        ShowPicture(*ItemImageEq, EffectConfig::GetLandmarkSprite(reward.Image));
    else
        ShowPicture(reward.MainType == CardMainType::Resource || reward.Type == CardType::Crate
                        ? *ItemImage
                        : *ItemImageEq,
                    EffectConfig::GetEquipmentSprite(reward.Image));
    // An empty number leaves the count hidden, while "3" becomes "x 3" beside the picture.
    if (reward.NumberString.empty()) return;
    RewardCountLabel->SetMargins(BesideItem);
    ShowCount("x " + reward.NumberString);
}

void ListItemQuest::ShowCount(const std::string& count) {
    RewardCountContent->SetActive(true);
    RewardCountLabel->SetText(count);
}

void ListItemQuest::ClickReward() {
    // Keeps its own pointer to the reward, so one null test covers both a missing quest and a
    // missing reward.
    const auto reward = Quest ? Quest->Reward : nullptr;
    if (!reward || reward->Type == CardType::Gems || reward->Type == CardType::Gold) return;
    if (reward->Type == CardType::Crate || reward->Type == CardType::Pack)
        ModalCrateContent::Instance->Show(reward);
    else
        ModalCardDisplay::Instance->Show(reward);
}

// ---- a claim ----------------------------------------------------------------------------------------------

void ListItemQuest::ClickClaim() {
    if (!Quest) return engine::LogInfo("CLAIM QUEST: Quest not found");
    if (!Quest->UnclaimedRewards) return engine::LogInfo("CLAIM QUEST: No reward available");
    // Used twice: its first letter in lower case goes into the package, the whole name into the
    // lock key. "Daily" with ID "0" gives "d" and "claimQuest_Daily_0".
    const std::string type = engine::EnumName(Quest->Type);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "quest");
    package->AddValue("action", "claim");
    package->AddValue("t", std::string(1, static_cast<char>(std::tolower(type.front()))));
    package->AddValue("id", Quest->ID);
    package->SyncLockKey = "claimQuest_" + type + "_" + Quest->ID;
    package->BringsPack = Quest->Reward && Quest->Reward->MainType == CardMainType::Pack;
    // Names the field of the reply that holds the cards; CallbackSuccess reads the same one.
    if (package->BringsPack) package->ShowsPack = "packItems";
    package->CallbackSuccess = [self = engine::Ref(*this), quest = Quest](VanePackage& reply) {
        if (const engine::Json items = reply.ResponseJSON["packItems"])
            PackCards::Instance->ShowCards(ServerCard::CreateCardsFromRewards(items), {});
        // The row may have been destroyed before the reply came, which empties self; the quest
        // lives on through the captured pointer.
        if (self) self->RefreshIfShown(*quest);
    };
    package->CallbackError = [self = engine::Ref(*this), quest = Quest](VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, "Quest Claim Failed");
        // Both rollbacks come before the redraws below, which read the restored quest and
        // currencies.
        refused.DoRollback();
        quest->DoRollback();
        if (self) self->RefreshIfShown(*quest);
        GameManager::Quests()->QuestUpdated(*quest);
        CurrencyBar::Instance().RefreshCurrencies();
    };
    // The function captures by reference, so it may run only until Send returns. The award and the
    // claim both get the package, on which CallbackError calls DoRollback.
    const bool isClaimed = GameManager::Instance->Payments.Send(package, [&] {
        if (const auto reward = Quest->Reward) {
            const int32_t shown = reward->Number;  // a refused claim shows the reward again, with this number
            GameManager::Campaign()->AwardRewardCard(*reward, package.get());
            reward->Number = shown;
        }
        Quest->ClientClaim(*package);
    });
    // Without a sent claim there is nothing new to draw or to report.
    if (!isClaimed) return;
    RefreshDisplayObject();
    GameManager::Quests()->QuestUpdated(*Quest);
}

// By now the row may show another quest.
void ListItemQuest::RefreshIfShown(const ServerQuest& quest) {
    // Compares objects, not IDs: a new object for the same quest does not count as the one
    // claimed.
    if (Quest.get() == &quest) RefreshDisplayObject();
}
