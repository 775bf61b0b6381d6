#include "base/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <iterator>
#include <stdexcept>

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    return std::string(std::istreambuf_iterator<char>(file), {});
}

Json ReadAuthored(const std::filesystem::path& path) {
    const auto text = ReadFile(path);
    if (!text) return {};
    std::optional<std::size_t> fault;
    Json content = Json::Parse(*text, fault);
    if (fault) {
        const auto end = text->begin() + std::ptrdiff_t(std::min(*fault, text->size()));
        throw std::runtime_error(path.string() + ":" +
                                 std::to_string(std::count(text->begin(), end, '\n') + 1) + ": not JSON");
    }
    return content;
}

void WriteFile(const std::filesystem::path& path, const std::string& text) {
    const std::filesystem::path beside = path.string() + ".new";
    const int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) throw std::runtime_error("cannot write " + beside.string());
    std::size_t done = 0;
    while (done < text.size()) {
        const auto count = ::write(file, text.data() + done, text.size() - done);
        if (count <= 0) break;
        done += std::size_t(count);
    }
    if (::close(file) != 0 || done < text.size()) throw std::runtime_error("cannot write " + beside.string());
    std::filesystem::rename(beside, path);
}

FolderLock::FolderLock(const std::filesystem::path& folder)
    : _file(::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    if (_file < 0 || ::flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    ::close(_file);
    throw std::runtime_error("another server keeps its players in " + folder.string() +
                             ": give this one a folder of its own with --data");
}

FolderLock::~FolderLock() {
    if (_file >= 0) ::close(_file);
}

Ledger::Ledger(std::filesystem::path path) : _path(std::move(path)) {}

Json Ledger::Load() const {
    const auto text = ReadFile(_path);
    Json state = Json::Object();
    std::size_t start = 0;
    while (text && start < text->size()) {
        const std::size_t end = text->find('\n', start);
        if (end == std::string::npos && start > 0) break;  // the server has ended in the middle of it
        const Json line = Json::Parse(std::string_view(*text).substr(start, end - start));
        if (line.IsNull()) throw std::runtime_error("cannot read " + _path.string());
        state.Patch(line);
        start = end == std::string::npos ? text->size() : end + 1;
    }
    WriteFile(_path, state.Print() + "\n");
    return state;
}

void Ledger::Add(const Json& change) {
    const int file = ::open(_path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (file < 0) throw std::runtime_error("cannot write " + _path.string());
    const std::string line = change.Print() + "\n";
    const off_t before = ::lseek(file, 0, SEEK_END);
    const bool isWhole = ::write(file, line.data(), line.size()) == ssize_t(line.size());
    // The next one must not follow half a line.
    const bool isClean = isWhole || ::ftruncate(file, before) == 0;
    ::close(file);
    if (!isWhole || !isClean) throw std::runtime_error("cannot write " + _path.string());
}

Document::Document(std::filesystem::path path) : _path(std::move(path)) {}

Json Document::Load() const {
    const auto text = ReadFile(_path);
    if (!text) return {};
    Json state = Json::Parse(*text);
    if (state.IsNull()) throw std::runtime_error("cannot read " + _path.string());
    return state;
}

void Document::Save(const Json& state) {
    std::string text = state.Print();
    if (text == _written) return;
    WriteFile(_path, text);
    _written = std::move(text);
}
