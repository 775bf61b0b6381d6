#include "support/Measure.h"

#include <cstdio>

int main(int count, char** arguments) {
    if (bench::Measurement::RunAll(count > 1 ? arguments[1] : "") > 0) return 0;
    std::fprintf(stderr, "no such measurement\n");
    return 1;
}
