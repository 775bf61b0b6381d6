#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/scene/Renderer.h"

#include <memory>
#include <vector>

// The performance level of the device. Nothing measures it yet, so it is always the lowest.
class QualityByPlatform : public engine::Component {
  public:
    enum class AndroidLevel { All, Old, Medium, New, None };
    enum class IOSLevel { All, iPad2, iPad4, iPadAir, iPadAir2, None };
    static engine::Ref<QualityByPlatform> Instance;
    static AndroidLevel DeviceAndroidLevel;
    static IOSLevel DeviceIOSLevel;

    bool UseTerrainShaderHQ = false;
    std::shared_ptr<engine::Shader> TerrainShaderLQ{};
    const std::shared_ptr<engine::Shader>& GetTerrainShader() const { return TerrainShaderLQ; }

    void OnCreated() override;
};
ENUM_NAMES(QualityByPlatform::AndroidLevel, All, Old, Medium, New, None)
ENUM_NAMES(QualityByPlatform::IOSLevel, All, iPad2, iPad4, iPadAir, iPadAir2, None)

// Switches parts off, or destroys them, on devices below a performance level.
// No asset uses it yet.
class DisableByPlatform : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Component>> QualityComponents{};
    std::vector<engine::Ref<engine::Object>> QualityObjects{};
    QualityByPlatform::AndroidLevel MinimumAndroidLevel = QualityByPlatform::AndroidLevel::All;
    bool DestroyIfBelow = false;

    virtual void SetQuality();
    void OnCreated() override { SetQuality(); }
};

// No asset uses it yet.
class MaterialByPlatform : public engine::Component {
  public:
    engine::Ref<engine::Renderer> Renderer{};
    QualityByPlatform::AndroidLevel MinimumAndroidLevel = QualityByPlatform::AndroidLevel::All;
    std::shared_ptr<engine::Material> FallbackMaterial{};

    virtual void SetQuality();
    void OnCreated() override { SetQuality(); }
};

// Switches its object off if one of the flags is false, whatever the device is.
// No asset uses it yet.
class DisableByPlayerType : public engine::Component {
  public:
    bool EnableOnPhone = true, EnableOnTablet = true;
    void OnCreated() override;
};

// No asset uses it yet.
class TerrainShaderByQuality : public engine::Component {};
