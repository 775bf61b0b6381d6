#pragma once
#include <string>
#include <string_view>

// The text with every password, key and token in it as three asterisks: queries, addresses, JSON, also when
// cut off or broken. Whatever is logged, stored or reported of requests passes here.
std::string MaskSecrets(std::string_view text);
