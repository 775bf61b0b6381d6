#pragma once
#include "base/Json.h"
#include "base/authored/Shape.h"

#include <filesystem>
#include <string>

// Reads a file that is written by hand; null without a file. Throws with the file and line of a mistake:
// wrong syntax, and in the files of the world and the cards also an unknown or repeated key, a text in place
// of a number, or an object in place of a text or number.
Json ReadAuthored(const std::filesystem::path& path);
// Where `part` stands in the file, as "FILE:LINE"; the file alone if it is no part of `content`.
std::string PlaceOf(const Json& part, const Json& content, const std::filesystem::path& path);
// The keys that a file of this name may have; null if its keys are not checked.
const Shape* ShapeOf(const std::filesystem::path& path);
