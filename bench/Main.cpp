/*
 * "--once" has to come first: the argument after it goes to RunAll, whose result decides the exit
 * code.
 */
#include "support/Measure.h"

#include <cstdio>
#include <string_view>

int main(int count, char** arguments) {
    int next = 1;
    if (next < count && arguments[next] == std::string_view("--once")) {
        bench::BeginTrial();
        ++next;
    }
    if (bench::Measurement::RunAll(next < count ? arguments[next] : "") > 0) return 0;
    std::fprintf(stderr, "no such measurement\n");
    return 1;
}
