#pragma once
#include <string>
#include <string_view>

// Story texts mark words as "<m>words</m>"; each place formats them in its own way.
std::string WithMarks(std::string_view text, std::string_view before, std::string_view after);
