#include "gui/resolution/ResolutionBase.h"

#include "engine/authored/Registry.h"

AUTHORED(ResolutionBase, Component);

void ResolutionBase::ReScaleBelow(const engine::Object& top) {
    std::vector<engine::Ref<ResolutionBase>> adapters;
    for (ResolutionBase* adapter : top.GetAllBelow<ResolutionBase>(engine::Parts::All))
        adapters.emplace_back(adapter);
    // An adapter may destroy its object, and with it other adapters.
    for (const auto& adapter : adapters)
        if (adapter) engine::Guard("a resolution adapter", [&] { adapter->ReScale(); });
}
