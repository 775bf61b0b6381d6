/*
 * Splits a text once, when constructed, and then hands out its fields in order. Fields are kept as
 * offsets, not views, so they still fit the text after the object is copied or moved.
 */
#include "foundation/records/DataString.h"

#include "engine/core/Log.h"
#include "foundation/text/Util.h"

#include <algorithm>

DataString::DataString(std::string text, char separator) : _text(std::move(text)) {
    _parts.reserve(static_cast<size_t>(std::count(_text.begin(), _text.end(), separator)) + 1);
    for (size_t start = 0;;) {
        // Without a further separator, end becomes the text's size and closes the last field.
        // "a||b" gives (0,1), (2,0), (3,1); an empty text gives one empty field.
        const size_t end = std::min(_text.find(separator, start), _text.size());
        _parts.emplace_back(static_cast<uint32_t>(start), static_cast<uint32_t>(end - start));
        if (end == _text.size()) break;
        start = end + 1;
    }
}

std::string_view DataString::NextView() {
    if (AtEnd()) engine::Fail("A compact record ends too early: " + _text.substr(0, 80));
    const auto [start, length] = _parts[_index++];
    return std::string_view(_text).substr(start, length);
}

int32_t DataString::NextInt() { return Util::ToInt(NextView()); }
