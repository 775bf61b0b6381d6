/*
 * Brings a typed password to one Unicode spelling for hashing, and lists the spellings that a
 * stored hash may stem from.
 */
#include "accounts/Passwords.h"

#include "base/Names.h"

#include <unicode/normalizer2.h>

#include <algorithm>

namespace {

std::string Normalised(const icu::Normalizer2* (*form)(UErrorCode&), const std::string& text) {
    UErrorCode error = U_ZERO_ERROR;
    std::string result;
    icu::StringByteSink<std::string> sink(&result);
    const icu::Normalizer2* normalizer = form(error);
    if (U_SUCCESS(error)) normalizer->normalizeUTF8(0, text, sink, nullptr, error);
    // When ICU fails, the text comes back unchanged.
    return U_SUCCESS(error) ? result : text;
}

}  // namespace

std::string TidyPassword(const std::string& typed) {
    return Normalised(icu::Normalizer2::getNFCInstance, Names::Trim(typed));
}

std::vector<std::string> SpellingsOf(const std::string& typed) {
    const std::string tidy = TidyPassword(typed);
    std::vector<std::string> spellings{tidy};
    // Repeats are left out, as each spelling costs a hash: "abc" gives one spelling, " abc" two.
    for (const std::string& other : {typed, Normalised(icu::Normalizer2::getNFDInstance, tidy)})
        if (std::ranges::find(spellings, other) == spellings.end()) spellings.push_back(other);
    return spellings;
}
