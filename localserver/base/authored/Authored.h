#pragma once
#include "base/Json.h"
#include "base/authored/Shape.h"

#include <filesystem>
#include <string>

// What somebody has written by hand; null without a file. A slip stops the server, and is told with its line:
// of syntax, and in the files of the world and the cards also each key that nobody reads.
Json ReadAuthored(const std::filesystem::path& path);
// "FILE:LINE" of a part of what stands there; the file alone for what does not.
std::string PlaceOf(const Json& part, const Json& content, const std::filesystem::path& path);
// What may stand in such a file, by its name; null for all others.
const Shape* ShapeOf(const std::filesystem::path& path);
