#pragma once
#include "engine/core/Component.h"
#include "screens/shared/Lessons.h"

// Tells other screens which tutorial tasks wait.
class ShownLessons : public engine::Component, public Lessons {
  public:
    void OnCreated() override { Lessons::Use(this); }
    void OnDestroyed() override { Lessons::Forget(*this); }

    Task WaitsInDeckEditor(const ServerDeck& deck) const override;
};
