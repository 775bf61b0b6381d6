#pragma once
#include "engine/core/Component.h"

#include <vector>

// The mean of the last samples, on its object's label.
class StatWidget : public engine::Component {
  public:
    float UpdateInterval = 5;  // seconds of game time
    int32_t RecordSize = 500;  // how many samples count; read once, when the widget is created

    void AddRecord(float value);

    void OnCreated() override;
    void OnFrame() override;

  private:
    std::vector<float> _records{};
    size_t _size = 0, _next = 0;
    float _untilUpdate = 0;
};
