#include <unistd.h>

// Tests run in the project's folder. The paths in their code are relative to it, which keeps the compiled
// files the same in each checkout.
[[maybe_unused]] static const bool isHome = ::chdir(PROJECT_FOLDER) == 0;
