#pragma once
#include "gui/boxes/FadingBox.h"

#include <cstdint>
#include <string>

class AwaitedList;
class ScoreListItem;
namespace engine {
class Json;
class Label;
}  // namespace engine

// What each member of the clan has done for one of its quests or events, the best first.
class ModalUserScoreList : public FadingBox {
  public:
    static engine::Ref<ModalUserScoreList> Instance;

    // ---- set in the layout ----
    engine::Ref<ScoreListItem> RowTemplate{};
    engine::Ref<engine::Label> LabelTitle{};
    engine::Ref<engine::Object> ListContainer{};
    engine::Ref<AwaitedList> Awaited{};

    // `kind`: "area" or "event".
    void Show(const std::string& title, const std::string& kind, int32_t id);
    void Show(const std::string& title, const std::string& kind, const std::string& id);
    void ClickScreen() { Hide(); }

    void OnBack() override { Hide(); }
    void DoAwake() override { Wake(*this); }

  private:
    // The quest or event whose scores are listed.
    struct Subject {
        std::string Kind{}, ID{};
        bool operator==(const Subject&) const = default;
    };
    void Ask();
    void ScoreListReceived_Succes(const engine::Json& scores);

    Subject _subject{};
};
