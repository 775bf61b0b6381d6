#pragma once
#include "cards/hookins/HookIn.h"
#include "engine/core/Color.h"

class PackInfo;
namespace engine {
class Label;
}

// Shows what a pack holds, and how many packs are left until a precious card is certain.
class HookInPack : public HookIn {
  public:
    engine::Ref<engine::Object> ExtraInfo{};  // shown for the selected pack
    engine::Ref<engine::Label> LabelNumber{}, LabelTitle{}, LabelExtraInfo{};
    engine::Ref<engine::Label> StarInfo{};  // may be null; the parent of this label is the star
    engine::Color ColorStarEpic{}, ColorStarMythic{};

    void Refresh() override;
    void SelectChange(bool selected) override { ExtraInfo->SetActive(selected); }

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

  private:
    void ShowStreak(const PackInfo* pack);
};
