/*
 * Plays the result of a battle against waves as a timed sequence that needs no tap. DoShow resets
 * the labels and starts ShowSummary, which counts up wave and score, shows the rewards, then the
 * rank, and finally completes the page. The handle _summary is shared by DoShow and Hide, so that
 * a sequence still running can be stopped before the page is reset or hidden.
 */
#include "screens/battle/rewards/PanelGauntlet.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "screens/battle/rewards/RewardParts.h"
#include "state/cards/ServerCard.h"

AUTHORED(PanelGauntlet, RewardScreen, LabelWave, LabelScore, LabelScoreBest, LabelRank, LabelNoRewards,
         RewardCardsContainer, IntroMusic, RewardCardWidth, RewardCardSpacing, DelayCounterWave,
         DelayCounterScore, DelayRewards, DelayCounterRank, DelayComplete);

void PanelGauntlet::DoShow() {
    // An earlier sequence must end before the labels are reset, or it would go on writing into
    // them.
    _summary.Stop();
    Host().SetActive(true);
    RewardParts::Empty(*RewardCardsContainer);
    LabelNoRewards->Host().Parent()->SetActive(false);
    LabelScoreBest->Host().SetActive(false);
    LabelWave->SetText("0");
    LabelScore->SetText("0");
    LabelRank->SetText("-");
    RewardParts::PlayMusicOnce(IntroMusic);
    _summary = engine::StartRoutineFor(*this, ShowSummary(RewardJSON["plg"]["WV"]));
}

void PanelGauntlet::Hide() {
    _summary.Stop();
    RewardScreen::Hide();
}

// Takes the result by value: the routine keeps running after DoShow has returned, and a reference
// to the temporary passed there would dangle.
engine::Routine PanelGauntlet::ShowSummary(engine::Json result) {
    const int32_t wave = result["wave"].Int(), score = result["score"].Int(), best = result["scoreb"].Int();
    // Few waves are counted quickly: wave 4 takes half a second, wave 5 one and a half.
    const float seconds = wave < 5 ? 0.5F : 1.5F;
    co_await engine::Seconds(DelayCounterWave);
    RewardParts::Count(*LabelWave, wave, seconds);
    // The counting is not awaited. The default pause of 1.6 seconds just outlasts the longest
    // count of 1.5, so shorter delays would let the two counts overlap.
    co_await engine::Seconds(DelayCounterScore);
    RewardParts::Count(*LabelScore, score, seconds);
    co_await engine::Seconds(DelayRewards);
    LabelScoreBest->SetText("Best: " + std::to_string(best));
    // Hidden if the score equals or beats the best one: 900 against 900 shows nothing, 800 against
    // 900 shows "Best: 900".
    LabelScoreBest->Host().SetActive(score < best);
    ShowRewards(result);
    co_await engine::Seconds(DelayCounterRank);
    LabelRank->SetText("#" + Util::ToGUI(result["rank"].Int()));
    co_await engine::Seconds(DelayComplete);
    Complete();
}

void PanelGauntlet::ShowRewards(const engine::Json& result) {
    if (const engine::Json rewards = result["rws"]) {
        PlaceCards(RewardParts::ReadCards(rewards));
    } else if (const engine::Json none = result["noReward"]) {
        LabelNoRewards->SetText(none.TextOr(""));
        LabelNoRewards->Host().Parent()->SetActive(true);
    }
}

// Places the cards in one row. If the row has no room for all of them, they overlap.
void PanelGauntlet::PlaceCards(const RecordList<ServerCard>& cards) {
    // Also keeps the division by the count below from dividing by zero.
    if (cards.empty()) return;
    const auto count = static_cast<float>(cards.size());
    const float room = RewardCardsContainer->Rect()->Size().x;
    // With the default width and spacing a card takes 254. In a row of 1000, three cards keep that
    // step, but five get 1000 / 5 = 200 and overlap by 30.
    const float step = std::min(RewardCardWidth + RewardCardSpacing, room / count);
    for (size_t i = 0; i < cards.size(); ++i) {
        GUICard& card = RewardParts::AddCard(*RewardCardsContainer, cards[i], RewardCardWidth);
        // Spreads the cards evenly around 0: at a step of 254, three cards lie at -254, 0 and 254,
        // two at -127 and 127.
        card.Host().Rect()->SetAnchoredPosition({step * (static_cast<float>(i) - (count - 1) / 2), 0});
        RewardParts::ShowNumber(card);
    }
}
