#pragma once
#include <string>
#include <string_view>

// Replaces every password, key and token in the text by three asterisks: in queries, addresses and JSON, even
// if cut off or broken. To be used for all that is logged, stored or reported of requests.
std::string MaskSecrets(std::string_view text);
