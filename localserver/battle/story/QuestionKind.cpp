/*
 * Translates between kinds of questions and the codes in an element's "t", using one table for
 * both directions.
 */
#include "battle/story/QuestionKind.h"

#include "base/Json.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

namespace {

constexpr std::pair<const char*, QuestionKind> Codes[] = {
    {"nd", QuestionKind::Dialogue}, {"ni", QuestionKind::Mark},   {"ns", QuestionKind::Shop},
    {"sc", QuestionKind::Card},     {"cs", QuestionKind::Helper}, {"nacr", QuestionKind::Crate},
    {"res", QuestionKind::Rising},  {"egf", QuestionKind::Ending}};

}  // namespace

// A missing or unknown code gives None, so any element can be passed.
QuestionKind KindOf(const Json& element) {
    const std::string code = element["t"].Text();
    const auto found = std::ranges::find_if(Codes, [&](const auto& entry) { return entry.first == code; });
    return found == std::end(Codes) ? QuestionKind::None : found->second;
}

// The kind needs an entry in Codes. None has no entry and must not be passed.
const char* CodeOf(QuestionKind question) {
    return std::ranges::find(Codes, question, &std::pair<const char*, QuestionKind>::second)->first;
}
