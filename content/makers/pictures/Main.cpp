// make_pictures PROJECT CONTENT ICONS [sheets]: makes the pictures of cards and the parts of the interface,
// or sheets on which a developer looks them over. ICONS is the folder of the icon package.
#include "common/Painting.h"
#include "common/Parallel.h"
#include "common/Workshop.h"
#include "pictures/CardList.h"
#include "pictures/Gallery.h"
#include "pictures/Samples.h"
#include "pictures/Shapes.h"
#include "pictures/Sheet.h"
#include "pictures/parts/PartList.h"

#include <iostream>
#include <set>

namespace {

// Side lengths of the square results.
constexpr int CardPixels = 512, IconPixels = 128;

// Only queues the work; the lambdas paint later, when the workshop runs. They refer to the gallery
// and the shapes, which must live until then, but copy the name, because the map from Folders is
// gone once its loop ends.
void AddCards(art::Workshop& workshop, const Gallery& gallery, const Shapes& shapes,
              const std::vector<ListedCard>& cards, const std::filesystem::path& images) {
    for (const auto& [name, folder] : gallery.Folders(cards))
        if (!folder.empty())
            workshop.Add(images / folder / (name + ".png"), gallery.Recipe(name),
                         [&gallery, &shapes, name = name] {
                             return EncodePainting(gallery.Paint(name, shapes, CardPixels));
                         });
    // A card that can be a price gets a second file of the same name in "Icons", beside the
    // picture queued above.
    for (const ListedCard& card : cards)
        if (card.Pays)
            workshop.Add(images / "Icons" / (card.Image + ".png"), gallery.Recipe(card.Image),
                         [&gallery, &shapes, image = card.Image] {
                             return EncodePng(gallery.PaintIcon(image, shapes, IconPixels));
                         });
}

// Shows the files that an earlier run without "sheets" has made and paints no picture anew, so
// those files must exist.
void DrawCardSheets(const Gallery& gallery, const Shapes& shapes, const std::filesystem::path& build) {
    Sheet icons(16, {128, 128}, art::Light(0.06f, 0.07f, 0.09f));
    // The set sorts the paths; a directory iterator promises no order, and the sheet would
    // otherwise shift from one run to another.
    std::set<std::filesystem::path> prices;
    for (const auto& entry : std::filesystem::directory_iterator(build / "bundles/images/Icons"))
        prices.insert(entry.path());
    for (const std::filesystem::path& file : prices) icons.Add(file.stem(), art::ReadPng(file));
    art::WriteIfChanged(build / "sheets/price_icons.png", EncodePng(icons.Draw(shapes)));
    Sheet large(8, {256, 256}, art::Light(0.01f)), small(16, {60, 60}, art::Light(0.01f));
    // Sorted by picture name, again for a steady order. Icons are left out because they have the
    // same file names as the cards' pictures and would take their places in the map.
    std::map<std::string, std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(build / "bundles/images"))
        if (gallery.Pictures().count(entry.path().stem()) && entry.path().parent_path().filename() != "Icons")
            files[entry.path().stem()] = entry.path();
    for (const auto& [name, file] : files) {
        art::Canvas picture = art::ReadPng(file);
        // The small sheet gets its copy first, since the next line moves the pixels away.
        small.Add("", picture);
        large.Add(name, std::move(picture));
    }
    art::WriteIfChanged(build / "sheets/cards.png", EncodePng(large.Draw(shapes)));
    art::WriteIfChanged(build / "sheets/cards_small.png", EncodePng(small.Draw(shapes)));
}

// Each job keeps a reference to its part, so the part list must not change or move before the
// workshop has run.
void AddParts(art::Workshop& workshop, const PartList& parts, const std::filesystem::path& build) {
    for (const PartList::Part& part : parts.Parts())
        workshop.Add(build / part.Folder / (part.Name + ".png"), parts.Recipe(part), [&parts, &part] {
            const art::Canvas picture = parts.Paint(part);
            // Backdrops are encoded as the card pictures are, other parts as plain PNG.
            return part.Group == "backdrops" ? EncodePainting(picture) : EncodePng(picture);
        });
    // The table is both recipe and content, so the file's recipe changes exactly when its content
    // does.
    workshop.Add(build / "shipped/ui/parts.xml", parts.Table(), [&parts] { return parts.Table(); });
}

void DrawPartSheets(const PartList& parts, const Shapes& shapes, const std::filesystem::path& build) {
    std::map<std::string, Sheet> sheets;
    for (const PartList::Part& part : parts.Parts()) {
        // The first part of a group creates the sheet and later ones find it; the arguments after
        // the key are used only on creation.
        Sheet& sheet =
            sheets.try_emplace(part.Group, 10, glm::ivec2(132, 132), art::Light(0.06f, 0.07f, 0.09f))
                .first->second;
        sheet.Add(part.Name, art::ReadPng(build / part.Folder / (part.Name + ".png")));
    }
    for (const auto& [group, sheet] : sheets)
        art::WriteIfChanged(build / "sheets" / (group + ".png"), EncodePng(sheet.Draw(shapes)));
}

void DrawSamples(const Samples& samples, const Shapes& shapes, const std::vector<ListedCard>& cards,
                 const std::filesystem::path& folder) {
    // The list has its full size before the threads start, so each one writes to a slot of its own
    // without a lock, and the faces keep the order of the cards.
    std::vector<art::Canvas> faces(cards.size());
    // Half of a face's 500 by 715 pixels, with the odd half pixel dropped.
    art::InParallel(cards.size(), [&](size_t i) { faces[i] = samples.Face(cards[i]).Shrunk(250, 357); });
    Sheet sheet(10, {250, 357}, art::Light(0.01f));
    for (art::Canvas& face : faces) sheet.Add("", std::move(face));
    art::WriteIfChanged(folder / "card_faces.png", EncodePng(sheet.Draw(shapes)));
    art::WriteIfChanged(folder / "interface_at_work.png", EncodePng(samples.Box()));
}

// Loads everything that both modes share, then either draws sheets from finished files or makes
// the files. The order matters: gallery and parts refer to objects built before them.
void Make(const std::filesystem::path& project, const std::filesystem::path& build,
          const std::filesystem::path& icons, bool isForSheets) {
    const std::filesystem::path source = project / "content", colours = project / "assets/styles/palette.xml";
    const Palette palette(colours);
    const Gallery gallery(source / "pictures/cards.xml", palette, build / "cutouts");
    Shapes shapes(icons, build / "shapes");
    // The file's own silhouettes must be in place before anything is painted with them.
    gallery.AddShapesTo(shapes);
    const PartList parts(source / "pictures/interface.xml", palette, gallery, shapes);
    const std::vector<ListedCard> cards = ReadCardList(source / "cards/cards.json");

    // Leaves before the workshop exists, so drawing sheets does not touch the ledger.
    if (isForSheets) {
        DrawCardSheets(gallery, shapes, build);
        DrawPartSheets(parts, shapes, build);
        return DrawSamples(Samples(parts, shapes, palette, build), shapes, cards, build / "sheets");
    }
    // The second argument joins what all results share: this program itself, read through Linux's
    // /proc, the palette and the drawn shapes. Single recipes can therefore leave these out. The
    // workshop is declared last and so destroyed first, while the objects that its jobs refer to
    // are still alive.
    art::Workshop workshop(build / "pictures.ledger", art::ReadWhole("/proc/self/exe") +
                                                          art::ReadWhole(colours) + gallery.ShapeRecipe());
    // Parts first: the largest pictures are among them, and would otherwise be the last to finish.
    AddParts(workshop, parts, build);
    AddCards(workshop, gallery, shapes, cards, build / "bundles/images");
    workshop.Run();
    workshop.SweepOld();
}

}  // namespace

// The count includes the program's name, so 4 means three arguments. A fifth is accepted only if
// it is "sheets". Exit code 2 means wrong usage, 1 a failure while working.
int main(int count, char** arguments) {
    const bool isForSheets = count == 5 && std::string_view(arguments[4]) == "sheets";
    if (count != 4 && !isForSheets) {
        std::cerr << "make_pictures PROJECT CONTENT ICONS [sheets]\n";
        return 2;
    }
    try {
        Make(arguments[1], arguments[2], arguments[3], isForSheets);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "make_pictures: " << error.what() << "\n";
        return 1;
    }
}
