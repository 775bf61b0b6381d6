#include <unistd.h>

// Tests name files from the project's folder on: so they compile to the same in each checkout.
[[maybe_unused]] static const bool isHome = ::chdir(PROJECT_FOLDER) == 0;
