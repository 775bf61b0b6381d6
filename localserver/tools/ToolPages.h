#pragma once
#include "base/Site.h"

#include <string>

struct Settings;
struct World;

// The pages for developers' tools, below "/tools/":
//   GET cards           {"cards":[record], "crates":[{"n","i"}], "heroes":[..]}: all that the card tools show
//   GET card?v=1&id=N   [record], or [] for an unknown card
//   POST upload         stores the form's "json", a list for each kind of content, in the data folder.
//                       Needs the name and password of the server's settings.
namespace ToolPages {

// Whether the header "Authorization" has the name and password for uploads.
bool MayUpload(const Settings& settings, const std::string& authorization);
HttpReply Answer(const World& world, const Settings& settings, const std::string& page,
                 const HttpRequest& request);

}  // namespace ToolPages
