#pragma once
#include "battle/actions/choices/PlayerChoice.h"
#include "battle/actions/story/Speaker.h"

// The player chooses an answer in a dialogue, or which stage comes next.
class ActionNarrateDialogue : public ClientAction {
  public:
    // Returns the request parameters for the chosen option.
    static PlayerChoice::Parameters Answer(int32_t blockID, int32_t option);

    bool ShowCampaignCurrency() const override { return _showCurrency; }
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override { return 0; }

  private:
    void ShowOptions();
    void ShowAsker();

    int32_t _blockID = 0;
    int32_t _forcedOption = -1;  // the only option that can be chosen; below 0: all can
    engine::Json _options{};
    std::string _lastText{}, _guiType{};
    Speaker _asker{};
    std::string _heading{};
    bool _showCurrency = false;  // true if an answer costs money
    PlayerChoice _choice{*this};
};
