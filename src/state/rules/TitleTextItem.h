#pragma once
#include <string>

// An entry of the help that is reached from the support screen.
struct TitleTextItem {
    std::string Title{}, Text{};
};
