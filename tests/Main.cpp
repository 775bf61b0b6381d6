#include "engine/sound/SoundDevice.h"
#include "support/ExpectedLog.h"
#include "support/FreshData.h"

#include <gtest/gtest.h>

#include <cstdlib>

#ifdef QUILLVANE_CHECKED
// Keeps drivers loaded: a report of leaks cannot name the functions of an unloaded one.
extern "C" int dlclose(void*) { return 0; }
#endif

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    // Searched in this order: files for tests, the client's own files, made content (may be missing).
    setenv("QUILLVANE_ASSETS",
           SOURCE_DIR "/tests/assets:" SOURCE_DIR "/assets:" SOURCE_DIR "/build/content/shipped", 1);
    engine::SoundDevice::UseSilence();
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new ExpectedLog::Watch);
    listeners.Append(new FreshData);
    return RUN_ALL_TESTS();
}
