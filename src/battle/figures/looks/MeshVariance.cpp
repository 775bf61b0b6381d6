#include "battle/figures/looks/MeshVariance.h"

#include "engine/authored/Registry.h"

AUTHORED(MeshVariance, Variance, Meshes, RequireOnePerLevel);

void MeshVariance::Select(const XXHash&) {}

void MeshVariance::ForgetOnePerLevel() {}
void MeshVariance::FinalizeOnePerLevel(const XXHash&) {}
