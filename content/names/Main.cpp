// check_names PROJECT CONTENT: fails when cards, levels, scenes or templates name a file, or a part of a
// board, that does not exist, and prints where it is named. Fails also when two files share a name that must
// be unique.
#include "base/authored/Authored.h"
#include "names/Wishes.h"

#include <cstdio>
#include <exception>

int main(int count, char** words) {
    if (count != 3) {
        std::fputs("check_names PROJECT CONTENT\n", stderr);
        return 2;
    }
    try {
        const std::filesystem::path project = words[1], content = words[2], bundles = content / "bundles",
                                    authored = project / "content/authored";
        const Things things(bundles, authored, content / "shipped");
        Wishes wishes(things);
        wishes.AddCards(ReadAuthored(project / "content/cards/cards.json"));
        wishes.AddWorld(project / "localserver/world", ReadAuthored(content / "models.json"));
        wishes.AddFiles(project / "assets", "");
        for (const std::filesystem::path& top : {bundles, authored})
            for (const auto& bundle : std::filesystem::directory_iterator(top))
                wishes.AddFiles(bundle, bundle.path().filename());
        std::vector<std::string> faults = wishes.Missing();
        faults.insert(faults.end(), things.Twins().begin(), things.Twins().end());
        for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", fault.c_str());
        return faults.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "check_names: %s\n", error.what());
        return 1;
    }
}
