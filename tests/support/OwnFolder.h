#pragma once
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

// An empty temporary folder for this object alone, which is deleted with it.
class OwnFolder : public std::filesystem::path {
  public:
    OwnFolder() : path(Make()) {}
    ~OwnFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(*this, ignored);
    }
    OwnFolder(const OwnFolder&) = delete;
    OwnFolder& operator=(const OwnFolder&) = delete;

  private:
    static std::string Make() {
        std::string name = std::filesystem::temp_directory_path() / "quillvaneXXXXXX";
        if (!::mkdtemp(name.data())) throw std::runtime_error("no folder like " + name);
        return name;
    }
};
