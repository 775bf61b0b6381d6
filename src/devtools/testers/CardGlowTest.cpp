#include "devtools/testers/CardGlowTest.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/render/Shader.h"

AUTHORED(CardGlowTest, Component);

void CardGlowTest::OnFrame() {
    engine::Shader::SetGlobal("_TimeUnscaled", static_cast<float>(engine::Clock::UnscaledTime()) * 3);
}
