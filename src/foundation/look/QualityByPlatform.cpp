/*
 * Adapts objects to the device's performance level, which is kept in static fields. On creation,
 * the level-based components compare it with their own minimum and, on a weaker device, switch off
 * or destroy listed parts or swap in a fallback material. The level therefore has to be set before
 * they are created. DisableByPlayerType ignores it and goes by its two flags.
 */
#include "foundation/look/QualityByPlatform.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"

AUTHORED(QualityByPlatform, Component, UseTerrainShaderHQ, TerrainShaderLQ);
AUTHORED(DisableByPlatform, Component, QualityComponents, QualityObjects, MinimumAndroidLevel,
         DestroyIfBelow);
AUTHORED(MaterialByPlatform, Component, Renderer, MinimumAndroidLevel, FallbackMaterial);
AUTHORED(DisableByPlayerType, Component, EnableOnPhone, EnableOnTablet);
AUTHORED(TerrainShaderByQuality, Component);

engine::Ref<QualityByPlatform> QualityByPlatform::Instance;
QualityByPlatform::AndroidLevel QualityByPlatform::DeviceAndroidLevel = AndroidLevel::All;
QualityByPlatform::IOSLevel QualityByPlatform::DeviceIOSLevel = IOSLevel::All;

void QualityByPlatform::OnCreated() { engine::BecomeInstance(*this); }

void DisableByPlatform::SetQuality() {
    // Levels compare by their order in the enum: with the device at All, a minimum of Medium goes
    // on, while the default minimum All returns here.
    if (QualityByPlatform::DeviceAndroidLevel >= MinimumAndroidLevel) return;
    for (const engine::Ref<engine::Component>& part : QualityComponents)
        if (part) DestroyIfBelow ? engine::Destroy(*part) : part->SetOn(false);
    for (const engine::Ref<engine::Object>& part : QualityObjects)
        if (part) DestroyIfBelow ? engine::Destroy(*part) : part->SetActive(false);
    // This comes last because the loops read the component's own lists.
    if (DestroyIfBelow && !(QualityComponents.empty() && QualityObjects.empty())) engine::Destroy(*this);
}

void MaterialByPlatform::SetQuality() {
    if (QualityByPlatform::DeviceAndroidLevel < MinimumAndroidLevel && Renderer)
        Renderer->SetMaterial(FallbackMaterial);
}

void DisableByPlayerType::OnCreated() {
    if (!EnableOnPhone || !EnableOnTablet) Host().SetActive(false);
}
