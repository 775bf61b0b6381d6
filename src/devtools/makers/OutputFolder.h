#pragma once
#include "engine/data/Folder.h"

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// A folder that a tool fills. It keeps a list there of what the tool has made, and deletes nothing else.
class OutputFolder {
  public:
    // Begins the line that says why a tool has done nothing.
    static constexpr const char* Refusal = "NOT DONE: ";
    static void Refuse(const std::string& reason);

    // `name` is a path from the data folder of this run, or an absolute one. Refuses, with a line in the log,
    // an empty name, a folder that holds this project or the home folder, and one with files that the tool
    // has not made.
    static std::optional<OutputFolder> Open(const std::string& name);
    // Makes a text from outside safe as a part of a file's name: keeps letters, digits, "_" and "-", turns
    // blanks into "_", and drops the rest.
    static std::string SafeName(std::string_view text);

    // Deletes the files of the last run, and allows Write to make `files`.
    bool Begin(const std::vector<std::string>& files);
    bool Write(const std::string& file, std::string_view bytes) const;
    const std::filesystem::path& Path() const { return _folder.Path(); }

  private:
    explicit OutputFolder(std::filesystem::path path);
    std::string ForeignFile() const;
    bool Note(const std::set<std::string>& files) const;

    engine::Folder _folder;
    std::set<std::string> _made{};
};
