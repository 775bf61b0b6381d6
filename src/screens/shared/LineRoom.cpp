#include "screens/shared/LineRoom.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Canvas.h"
#include "screens/shared/BoardRoom.h"

#include <algorithm>
#include <utility>

AUTHORED(LineRoom, Component, Strip, Objective, Banners);

namespace {

constexpr size_t MostWaiting = 5;
constexpr float Height = 58;  // of one line of text

}  // namespace

engine::Ref<LineRoom> LineRoom::Instance;

void LineRoom::OnCreated() { engine::BecomeInstance(*this); }

LineRoom* LineRoom::OfBattle() {
    return Instance && Instance->Host().IsActiveInTree() ? Instance.Get() : nullptr;
}

void LineRoom::Show(std::function<void(engine::Object&)> make) {
    if (_waiting.size() < MostWaiting) _waiting.push_back(std::move(make));
}

void LineRoom::OnFrame() {
    if (Strip->ChildCount() == 0) Strip->SetActive(false);
    if (_waiting.empty() || Strip->IsActive() || !IsFree()) return;
    const auto make = std::move(_waiting.front());
    _waiting.pop_front();
    const float covered = Objective->IsActiveInTree() ? Objective->Rect()->Size().y : 0;
    Strip->Rect()->SetHeight(std::max(Height, covered));
    Strip->SetActive(true);
    make(*Strip);
}

bool LineRoom::IsFree() const {
    if (std::ranges::any_of(Banners, [](const Part& banner) { return banner->IsActiveInTree(); }))
        return false;
    if (Objective->IsActiveInTree()) return true;
    const engine::Rect place = BoardRoom::PlaceOf(*Strip);
    return std::ranges::none_of(BoardRoom::Figures(engine::Canvas::Above(*Strip)->Host()),
                                [&](const auto& figure) { return BoardRoom::Overlap(figure.Place, place); });
}
