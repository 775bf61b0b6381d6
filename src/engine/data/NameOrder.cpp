/*
 * Orders UTF-8 names with ICU's collator for the root locale, so the device's language has no say
 * in the result.
 */
#include "engine/data/NameOrder.h"

#include "engine/core/Log.h"

#include <unicode/coll.h>

#include <memory>

namespace engine {
namespace {

std::unique_ptr<const icu::Collator> MakeCollator() {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<const icu::Collator> collator(
        icu::Collator::createInstance(icu::Locale::getRoot(), error));
    Check(U_SUCCESS(error) && collator, "the order of names is not available");
    return collator;
}

icu::StringPiece Piece(std::string_view text) { return {text.data(), static_cast<int32_t>(text.size())}; }

}  // namespace

int CompareNames(std::string_view a, std::string_view b) {
    // Making a collator is costly: the first call makes it, and later calls share it.
    static const std::unique_ptr<const icu::Collator> collator = MakeCollator();
    UErrorCode error = U_ZERO_ERROR;
    return collator->compareUTF8(Piece(a), Piece(b), error);
}

}  // namespace engine
