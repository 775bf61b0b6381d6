#pragma once
#include "base/Site.h"

#include <string>

struct Settings;
struct World;

// What developers' tools ask, below "/tools/":
//   GET cards           {"cards":[record], "crates":[{"n","i"}], "heroes":[..]}: all that has a face
//   GET card?v=1&id=N   [record], or [] for a card that there isn't
//   POST upload         the form's "json", with the name and password of the server's settings: what the
//   content
//                       bundles hold. It lies whole in the data folder, or not at all.
namespace ToolPages {

// Whether these are the name and the password.
bool MayUpload(const Settings& settings, const std::string& authorization);
HttpReply Answer(const World& world, const Settings& settings, const std::string& page,
                 const HttpRequest& request);

}  // namespace ToolPages
