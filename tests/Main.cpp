#include "engine/sound/SoundDevice.h"
#include "support/ExpectedLog.h"
#include "support/FreshData.h"

#include <gtest/gtest.h>

#include <cstdlib>

#ifdef QUILLVANE_CHECKED
// Unloaded drivers leave leaks that nobody can name: keep them loaded.
extern "C" int dlclose(void*) { return 0; }
#endif

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    // What ships with the client, and small files for tests before it. Made content need not be there.
    setenv("QUILLVANE_ASSETS",
           SOURCE_DIR "/tests/assets:" SOURCE_DIR "/assets:" SOURCE_DIR "/build/content/shipped", 1);
    engine::SoundDevice::UseSilence();
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new ExpectedLog::Watch);
    listeners.Append(new FreshData);
    return RUN_ALL_TESTS();
}
