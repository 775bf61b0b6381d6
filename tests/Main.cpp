#include "support/ExpectedLog.h"
#include "support/FreshData.h"

#include <gtest/gtest.h>

#ifdef QUILLVANE_CHECKED
// Unloaded drivers leave leaks that nobody can name: keep them loaded.
extern "C" int dlclose(void*) { return 0; }
#endif

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new ExpectedLog::Watch);
    listeners.Append(new FreshData);
    return RUN_ALL_TESTS();
}
