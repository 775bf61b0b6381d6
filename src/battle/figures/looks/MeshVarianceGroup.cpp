#include "battle/figures/looks/MeshVarianceGroup.h"

#include "engine/authored/Registry.h"
#include "engine/data/JsonWriter.h"

AUTHORED(MeshVarianceGroup, Component, ShortID, GroupName, DefaultOption);

void MeshVarianceGroup::Process(const Options&, const XXHash&) {}

void MeshVarianceGroup::AddToJSON(engine::JsonWriter& options, const std::string&) const {
    options.Key(GroupName).BeginObject().Member("id", ShortID).EndObject();
}
