// make_faces FROM TO: shrinks the pictures of a folder to the size in which cards are shown.
#include "common/Parallel.h"
#include "faces/Resized.h"

#include <cstdio>
#include <exception>
#include <vector>

namespace {

namespace fs = std::filesystem;

constexpr int Width = 256, Height = 512;

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count != 3) throw std::runtime_error("make_faces FROM TO");
        std::vector<fs::path> faces;
        for (const auto& file : fs::directory_iterator(arguments[1]))
            if (file.path().extension() == ".png") faces.push_back(file.path());
        art::InParallel(faces.size(), [&](size_t i) {
            art::WriteIfChanged(arguments[2] / faces[i].filename(),
                                art::EncodePng(Resized(art::ReadPng(faces[i]), Width, Height)));
        });
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
