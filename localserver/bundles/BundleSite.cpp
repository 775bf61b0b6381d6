/*
 * Sends the bundle files of a folder and the list that names them. Answer goes by the last part of
 * the path, prepares the normal reply and then lets a stored fault spoil it. Faults may be added
 * or cleared while requests are answered, so all access to them is under one lock.
 */
#include "bundles/BundleSite.h"

#include "base/Files.h"
#include "base/Secrets.h"

#include <map>

namespace {

constexpr const char* VersionsFile = "versions.json";

// Sorted by file name. A folder that does not exist gives no bundles rather than an error.
std::map<std::string, std::filesystem::path> Bundles(const std::filesystem::path& folder) {
    std::map<std::string, std::filesystem::path> bundles;
    if (std::filesystem::is_directory(folder))
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            if (entry.path().extension() == ".kelb") bundles[entry.path().filename().string()] = entry.path();
    return bundles;
}

}  // namespace

HttpReply BundleSite::Answer(const HttpRequest& request) {
    // Without a slash rfind gives npos, and adding 1 makes it 0, so the whole path is the name.
    const std::string name = request.Path.substr(request.Path.rfind('/') + 1);
    HttpReply reply;
    if (name == VersionsFile) {
        reply.Body = Versions();
    } else {
        const auto bundles = Bundles(_folder);
        const auto bundle = bundles.find(name);
        reply.Type = "application/zip";
        if (bundle == bundles.end())
            reply.Status = 404;
        else
            reply.File = bundle->second;
    }
    // Locked only now, so that reading the folder does not hold up other requests.
    const std::lock_guard lock(_lock);
    const Json fault = _faults.Take(name, {});
    return fault.IsNull() ? reply : Faults::Spoil(fault, std::move(reply));
}

// Sends the packer's list, which has the order of loading. Without one the bundles are listed by name.
std::string BundleSite::Versions() const {
    if (const auto packed = ReadFile(_folder / VersionsFile)) return *packed;
    Json assets = Json::List();
    for (const auto& [name, path] : Bundles(_folder)) {
        // A file that cannot be read is listed as empty, with size 0.
        const std::string content = ReadFile(path).value_or("");
        assets.Add({{"name", name}, {"hash128", Md5(content)}, {"version", 1}, {"size", content.size()}});
    }
    return Json{{"assets", assets}}.Print();
}

void BundleSite::AddFault(const Json& rule) {
    const std::lock_guard lock(_lock);
    _faults.Add(rule);
}

void BundleSite::ClearFaults() {
    const std::lock_guard lock(_lock);
    _faults.Clear();
}
