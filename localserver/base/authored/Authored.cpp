#include "base/authored/Authored.h"

#include "base/Files.h"

#include <algorithm>
#include <stdexcept>

namespace {

[[noreturn]] void Refuse(const std::filesystem::path& path, const std::string& text, const Slip& slip) {
    const auto end = text.begin() + std::ptrdiff_t(std::min(slip.At, text.size()));
    throw std::runtime_error(path.string() + ":" + std::to_string(std::count(text.begin(), end, '\n') + 1) +
                             ": " + slip.What);
}

}  // namespace

Json ReadAuthored(const std::filesystem::path& path) {
    const auto text = ReadFile(path);
    if (!text) return {};
    std::optional<std::size_t> fault;
    Json content = Json::Parse(*text, fault);
    if (fault) Refuse(path, *text, {*fault, "not JSON"});
    if (const Shape* shape = ShapeOf(path))
        if (const auto slip = FindSlip(*text, *shape)) Refuse(path, *text, *slip);
    return content;
}
