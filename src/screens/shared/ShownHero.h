#pragma once
#include "engine/core/Ref.h"
#include "state/cards/IHeroBaseInfo.h"

#include <memory>

// The hero that a widget shows: a unit on the board, which may be removed, or a record of the player.
class ShownHero {
  public:
    ShownHero() = default;
    ShownHero(IHeroBaseInfo& unit) : _unit(unit) {}
    template <class Record>
    ShownHero(std::shared_ptr<Record> record) : _record(std::move(record)) {}

    const IHeroBaseInfo* Get() const { return _record ? _record.get() : _unit.Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    const IHeroBaseInfo* operator->() const { return Get(); }

  private:
    engine::Ref<IHeroBaseInfo> _unit{};
    std::shared_ptr<const IHeroBaseInfo> _record{};
};
