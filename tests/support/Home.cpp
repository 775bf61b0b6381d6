#include <unistd.h>

// Tests run in the project's folder: their paths are relative to it, so that they compile to the same in each
// checkout.
[[maybe_unused]] static const bool isHome = ::chdir(PROJECT_FOLDER) == 0;
