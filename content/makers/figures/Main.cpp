// make_figures PROJECT CONTENT [sheets]: makes models, templates and portraits from the sources in this
// folder, or sheets on which a developer looks them over.
#include "common/Cutout.h"
#include "common/Painting.h"
#include "common/Workshop.h"
#include "figures/Catalogue.h"
#include "figures/Sheets.h"
#include "figures/Templates.h"
#include "figures/kit/Gltf.h"
#include "figures/kit/Parallel.h"
#include "figures/land/WorldMap.h"
#include "figures/picture/Marks.h"
#include "figures/picture/Portraits.h"
#include "figures/picture/Scissors.h"
#include "figures/places/Board.h"
#include "figures/places/Effects.h"
#include "figures/places/Horizon.h"
#include "figures/places/Obstacle.h"
#include "figures/units/Figure.h"

#include <fmt/format.h>

#include <fstream>
#include <iostream>
#include <memory>
#include <mutex>
#include <set>
#include <utility>

namespace {
namespace fs = std::filesystem;

// A model whose light is computed when it is first needed.
class Piece {
  public:
    // The recipe is taken from the model before Complete changes it. It reads _light, which is
    // therefore declared, and so initialised, ahead of _recipe. Only a reference to the model is
    // kept, so the model has to stay at its address as long as the piece is used.
    Piece(Model& model, BakedLight light)
        : _model(model), _light(std::move(light)), _recipe(model.Digest(_light)) {}

    const std::string& Recipe() const { return _recipe; }
    // Several jobs may ask for the same piece at once, such as the model file and its portraits.
    // The first one computes the light while the others wait; if that throws, the next caller
    // tries again.
    const Model& Done() {
        std::call_once(_once, [this] { _model.Complete(_light); });
        return _model;
    }

  private:
    Model& _model;
    BakedLight _light;
    std::string _recipe;
    std::once_flag _once;
};

// Whether the figure is a playable hero. Heroes have a third portrait, such as "archer.png", without a scene
// behind them.
bool IsHero(const std::string& figure) {
    return std::set<std::string>{"archer", "fighter", "mage", "priest", "rogue", "thresher"}.contains(figure);
}

// The tools that every model goes through: when one of them changes, all is made again.
std::string Tools(const fs::path& sources) {
    std::vector<fs::path> files = {sources / "Main.cpp"};
    for (const char* folder : {"kit", "picture"})
        for (const auto& entry : fs::directory_iterator(sources / folder)) files.push_back(entry.path());
    // A directory is listed in no particular order. Without sorting, the joined text could differ
    // between machines and make everything again.
    std::sort(files.begin(), files.end());
    std::string text;
    for (const fs::path& file : files) text += art::ReadWhole(file);
    return text;
}

// The least distance in CIELAB between the colours of a figure and of any tile.
constexpr float LeastContrast = 20;

// Builds all models, wraps each in a Piece and registers a job for each file with the workshop.
// The Add methods only prepare: light, pictures and model files are computed when the workshop
// runs. The jobs refer to the pieces and models held here, so the set has to outlive the run.
class Set {
  public:
    // Sheets take several times as long as all that players get, so they are a run of their own.
    Set(const fs::path& project, fs::path content, bool isForSheets)
        : _project(project),
          _content(std::move(content)),
          _bundles(_content / "bundles"),
          _isForSheets(isForSheets) {
        const fs::path sources = project / "content/makers/figures";
        // Each kind of run has its own ledger, because SweepOld deletes every listed file that the
        // run didn't ask for. With a shared one, a run for sheets would delete the models, and the
        // other way round.
        _workshop = std::make_unique<art::Workshop>(
            _content / (isForSheets ? "figure_sheets.ledger" : "figures.ledger"),
            Tools(sources) + (isForSheets ? art::ReadWhole(sources / "Sheets.cpp") : ""));
    }

    // The order matters: AddFigures needs the boards for its sheets, AddCutouts looks up figures
    // and obstacles, and AddFlat lists all three. Run throws if a job failed, so in that case
    // nothing old is swept away.
    void Make() {
        AddBoards();
        AddFigures();
        AddObstacles();
        AddCutouts();
        for (auto& make : MapObjects()) AddLoose(make(), "levels/GameMapObjects");
        for (auto& make : Missiles()) AddLoose(make(), "effects/EffectsAttack");
        AddLand();
        AddFlat();
        _workshop->Run();
        _workshop->SweepOld();
    }

  private:
    // Wraps a model that is kept elsewhere in this set. The pieces are held by pointer, so the
    // returned reference stays valid when the vector grows.
    Piece& Own(Model& model, const BakedLight& light) {
        _pieces.push_back(std::make_unique<Piece>(model, light));
        return *_pieces.back();
    }

    // Does nothing in a run for sheets. The models and pieces are still created there, since the
    // sheets are drawn from them.
    void Add(const fs::path& file, const std::string& recipe, std::function<std::string()> make) {
        if (!_isForSheets) _workshop->Add(file, recipe, std::move(make));
    }

    void AddModel(const fs::path& file, Piece& piece, bool alone = true) {
        Add(file, piece.Recipe(), [&piece, alone] {
            if (!alone) return ToGltf(piece.Done());
            // Exists before Done() is called and until the result is built, so it covers computing
            // the light as well as writing the model.
            Alone only;
            return ToGltf(piece.Done());
        });
    }

    // The text is its own recipe, so the file is written again exactly when its content would
    // differ. It is worked out when the job is added, not when it runs.
    void AddText(const fs::path& file, const std::string& text) {
        Add(file, text, [text] { return text; });
    }

    void AddSheet(const std::string& name, const std::string& recipe, std::function<Picture()> make) {
        if (!_isForSheets) return;
        // Goes to the workshop directly, because Add ignores everything in a run for sheets.
        _workshop->Add(_content / "sheets" / (name + ".png"), recipe, [make = std::move(make)] {
            Alone only;
            return EncodePng(make().AsLight());
        });
    }

    void AddFigures() {
        for (auto& make : AllFigures()) _figures.push_back(std::make_unique<Figure>(make()));
        std::string all;
        for (auto& figure : _figures) {
            Piece& piece = Own(figure->Solid, {});
            const std::string& name = figure->Solid.Name;
            // The joined recipes of all figures are the recipe of the sheets that show them
            // together, so a change to one figure draws those again.
            all += piece.Recipe();
            _people.push_back(&piece);
            const bool isShipped = name == "default";
            const std::string model = "Heroes/" + name;
            // The figure called "default" ships with the client and has its template as .xml in a
            // separate folder; the others go into the bundles with a .tmpl beside the model.
            const fs::path folder = isShipped ? _content / "shipped" : _bundles / "units";
            AddModel(folder / (model + ".glb"), piece);
            if (figure->Solid.FindClip("run"))
                AddText(isShipped ? folder / "templates" / (model + ".xml") : folder / (model + ".tmpl"),
                        Template(*figure, model));
            AddSheet("figure_" + name, piece.Recipe(), [&piece] { return sheets::Clips(piece.Done()); });
            if (isShipped) continue;
            const Figure& one = *figure;
            // The ending picks the framing: "_pts" takes Face, "_crd" takes the pale Bust, and no
            // ending takes the plain Face, which only heroes get. So "archer" has three portraits
            // and other figures have two.
            for (const std::string ending : {"_pts", "_crd", ""}) {
                if (ending.empty() && !IsHero(name)) continue;
                const bool pale = ending == "_crd";
                const Portrait portrait = pale ? one.Bust : ending.empty() ? one.Face.Plain() : one.Face;
                // The piece's recipe covers the model but not the camera or the colours behind it.
                // Every setting of the portrait that affects the picture has to be in this text,
                // or a change to it would leave the old file in place.
                std::string framing = portrait.Clip;
                for (float number :
                     {portrait.Time, portrait.View, portrait.From.x, portrait.From.y, portrait.From.z,
                      portrait.At.x, portrait.At.y, portrait.At.z, portrait.Near.Red, portrait.Near.Green,
                      portrait.Near.Blue, portrait.Far.Red, portrait.Far.Green, portrait.Far.Blue,
                      float(portrait.Behind)})
                    framing += " " + std::to_string(number);
                _framings += framing;
                Add(_bundles / "portraits" / (name + ending + ".png"), piece.Recipe() + framing,
                    [&piece, &one, portrait, pale] {
                        Alone only;
                        // The result isn't needed, but the call is: it completes figure.Solid in
                        // place, which Portray then reads through `one`.
                        piece.Done();
                        // Pale portraits are shown small everywhere.
                        return EncodePainting(Portray(one, portrait, pale ? 320 : 512, pale).AsLight());
                    });
            }
        }
        AddSheet("figures", all, [this] {
            std::vector<const Model*> models;
            models.reserve(_pieces.size());
            for (Piece* piece : _people) models.push_back(&piece->Done());
            return sheets::Parade(models, 4, 480);
        });
        AddSheet("portraits", all + _framings, [this] {
            std::vector<Picture> pictures;
            for (size_t i = 0; i < _figures.size(); ++i)
                for (bool pale : {false, true}) {
                    // _people and _figures are filled in step, so the same index means the same
                    // figure.
                    _people[i]->Done();
                    pictures.push_back(
                        Portray(*_figures[i], pale ? _figures[i]->Bust : _figures[i]->Face, 256, pale));
                }
            return sheets::Wall(pictures, 8);
        });
        for (size_t i = 0; i < _boards.size(); ++i) AddContrasts(i, all);
        // Two views of each board, straight and turned by 45 degrees: "board_road" and
        // "board_road_corner", for example.
        for (size_t i = 0; i < _boards.size(); ++i)
            for (float turn : {0.0f, 45.0f})
                AddSheet("board_" + _boards[i]->Solid.Name + (turn > 0 ? "_corner" : ""),
                         all + _grounds[i]->Recipe(), [this, i, turn] {
                             _grounds[i]->Done();
                             std::vector<const Model*> models;
                             models.reserve(_pieces.size());
                             for (Piece* piece : _people) models.push_back(&piece->Done());
                             return sheets::Battle(*_boards[i], models, turn, 1600);
                         });
    }

    // Adds the pictures of the models that are painted on cards.
    void AddCutouts() {
        // At this point _loose holds just these models. The map objects and missiles must be added
        // later, or the loop below would wrap them in a second Piece and their light would be
        // computed twice.
        for (auto& make : AllOnHorizon()) _loose.push_back(std::make_unique<Model>(make()));
        // emplace keeps the first entry of a name, so a figure wins over a model on the horizon,
        // and that one over an obstacle.
        std::map<std::string, Piece*> known;
        for (size_t i = 0; i < _people.size(); ++i) known.emplace(_figures[i]->Solid.Name, _people[i]);
        for (auto& model : _loose) known.emplace(model->Name, &Own(*model, {}));
        for (size_t i = 0; i < _things.size(); ++i) known.emplace(_obstacles[i]->Solid.Name, _things[i]);
        for (const auto& [file, cutout] : art::Cutout::FindAll(_project / "content/pictures/cards.xml")) {
            const auto found = known.find(cutout.Model);
            // A wrong name in the cards stops the run here, before any file is made.
            if (found == known.end()) throw std::runtime_error("nothing to paint is called " + cutout.Model);
            // The cutout is copied into the job, since the list it comes from is gone when the job
            // runs.
            Add(_content / "cutouts" / file, found->second->Recipe(),
                [&piece = *found->second, cutout = cutout] {
                    Alone only;
                    return EncodePng(CutOut(piece.Done(), cutout));
                });
        }
    }

    // Adds a list of how well each figure stands out on a board. Making it fails if one of them does not.
    void AddContrasts(size_t board, const std::string& all) {
        if (!_isForSheets) return;
        const std::string& name = _boards[board]->Solid.Name;
        _workshop->Add(_content / "sheets" / ("contrast_" + name + ".txt"), all + _grounds[board]->Recipe(),
                       [this, board] {
                           Alone only;
                           _grounds[board]->Done();
                           std::vector<const Model*> models;
                           for (Piece* piece : _people) models.push_back(&piece->Done());
                           const std::vector<float> contrasts = sheets::Contrasts(*_boards[board], models);
                           std::string list, lost;
                           for (size_t i = 0; i < models.size(); ++i) {
                               // The line shows a rounded number, but the comparison uses the
                               // exact one: 19.7 is printed as 20 and still counts as lost.
                               const std::string line =
                                   fmt::format("{} {:.0f}\n", models[i]->Name, contrasts[i]);
                               (contrasts[i] < LeastContrast ? lost : list) += line;
                           }
                           // Throwing keeps the list from being written and recorded, so the check
                           // is repeated in each build until all figures pass.
                           if (!lost.empty())
                               throw std::runtime_error("less than 20 from its ground:\n" + lost);
                           return list;
                       });
    }

    void AddBoards() {
        for (Board (*make)() : AllBoards()) {
            _boards.push_back(std::make_unique<Board>(make()));
            Board& board = *_boards.back();
            Piece& piece = Own(board.Solid, board.Light);
            _grounds.push_back(&piece);
            const std::string model = "Gameboards/" + board.Solid.Name;
            AddModel(_bundles / "levels" / (model + ".glb"), piece, false);
            AddText(_bundles / "levels" / (model + ".tmpl"), Template(board, model));
            for (BoardPart& part : board.Moving) AddMoving(part, _bundles / "levels" / model);
            // Edges.glb lies in the same folder as the moving parts, so no part may be called
            // "Edges": the workshop refuses to make a file twice.
            if (!board.Edges.Parts.empty())
                AddModel(_bundles / "levels" / model / "Edges.glb", Own(board.Edges, board.Light));
            if (board.Solid.Name != "road") continue;
            // The same piece is written to a second place; its light is computed only once.
            AddModel(_content / "shipped/Gameboards/Road.glb", piece, false);
            // The board that ships with the client has no moving parts, and shows all tiles.
            auto moving = std::exchange(board.Moving, {});
            auto edges = std::exchange(board.Edges, {});
            // The template is built during this call, while the moving parts and edges are taken
            // out of the board.
            AddText(_content / "shipped/templates/Gameboards/Road.xml", Template(board, "Gameboards/Road"));
            // Both have to be back before the workshop runs, because the pieces made above refer
            // to the models in them.
            board.Moving = std::move(moving);
            board.Edges = std::move(edges);
        }
    }

    // The models in Later go into the same folder as the part itself, so their names have to be
    // unique within a board.
    void AddMoving(BoardPart& part, const fs::path& folder) {
        AddModel(folder / (part.Solid.Name + ".glb"), Own(part.Solid, {}));
        for (Model& later : part.Later) AddModel(folder / (later.Name + ".glb"), Own(later, {}));
    }

    void AddObstacles() {
        for (auto& make : AllObstacles()) _obstacles.push_back(std::make_unique<Obstacle>(make()));
        std::string all;
        BakedLight light;
        light.Ground = true;
        light.Reach = 0.9f;
        std::vector<Piece*> looks;
        for (auto& obstacle : _obstacles) {
            Piece& piece = Own(obstacle->Solid, light);
            _things.push_back(&piece);
            all += piece.Recipe();
            const bool isShipped = obstacle->Solid.Name == "default";
            const std::string model = "Obstacles/" + obstacle->Solid.Name;
            const fs::path folder = isShipped ? _content / "shipped" : _bundles / "obst";
            // An obstacle that isn't seen gets no model file, but still has a piece, a template
            // and a place on the sheet.
            if (obstacle->IsSeen()) AddModel(folder / (model + ".glb"), piece);
            for (Model& look : obstacle->Looks) {
                Piece& other = Own(look, light);
                looks.push_back(&other);
                all += other.Recipe();
                AddModel(folder / model / (look.Name + ".glb"), other);
            }
            AddText(isShipped ? folder / "templates" / (model + ".xml") : folder / (model + ".tmpl"),
                    Template(*obstacle, model));
        }
        // `looks` is copied into the job because it is local; _things is reached through the set.
        AddSheet("obstacles", all, [this, looks] {
            std::vector<const Model*> models;
            models.reserve(_pieces.size());
            for (Piece* piece : _things) models.push_back(&piece->Done());
            for (Piece* piece : looks) models.push_back(&piece->Done());
            return sheets::Parade(models, 6, 300);
        });
    }

    void AddLand() {
        // The model moves into _loose first, since the piece needs one that stays at its address
        // until the job has run.
        _loose.push_back(std::make_unique<Model>(MakeWorldMap()));
        AddModel(_content / "shipped/WorldMap.glb", Own(*_loose.back(), WorldMapLight()), false);
    }

    // Adds the flat pictures on the ground (a soft shadow, the frame of a zone) and models.json.
    void AddFlat() {
        // These pictures have no input, so their recipe is a constant. They are made again when
        // the tools change, when the file is gone or when this text is edited.
        Add(_content / "shipped/Heroes/shadow.png", "1", [] { return EncodePng(Shadow()); });
        Add(_bundles / "levels/GameMapObjects/zone.png", "1", [] { return EncodePng(Zone()); });
        std::vector<const Figure*> figures;
        std::vector<const Board*> boards;
        std::vector<const Obstacle*> obstacles;
        figures.reserve(_figures.size());
        boards.reserve(_boards.size());
        obstacles.reserve(_obstacles.size());
        for (auto& figure : _figures) figures.push_back(figure.get());
        for (auto& board : _boards) boards.push_back(board.get());
        for (auto& obstacle : _obstacles) obstacles.push_back(obstacle.get());
        // The catalogue is put together right here, so all figures, boards and obstacles must have
        // been added.
        AddText(_content / "models.json", Catalogue(figures, boards, obstacles));
    }

    void AddLoose(Model model, const std::string& folder) {
        _loose.push_back(std::make_unique<Model>(std::move(model)));
        AddModel(_bundles / folder / (_loose.back()->Name + ".glb"), Own(*_loose.back(), {}));
    }

    fs::path _project, _content, _bundles;
    bool _isForSheets;
    std::unique_ptr<art::Workshop> _workshop;
    // Models are held by pointer because pieces refer to them and a growing vector would move
    // them.
    std::vector<std::unique_ptr<Figure>> _figures;
    std::vector<std::unique_ptr<Board>> _boards;
    std::vector<std::unique_ptr<Obstacle>> _obstacles;
    std::vector<std::unique_ptr<Model>> _loose;
    std::vector<std::unique_ptr<Piece>> _pieces;
    // Pointers into _pieces, in the same order as _figures, _boards and _obstacles; other methods
    // rely on the matching index.
    std::vector<Piece*> _people, _grounds, _things;
    std::string _framings;
};
}  // namespace

int main(int count, char** words) {
    // A fourth word other than "sheets" is refused with the usage line and exit code 2; a failed
    // build gives 1.
    const bool isForSheets = count == 4 && std::string_view(words[3]) == "sheets";
    if (count != 3 && !isForSheets) {
        std::cerr << "make_figures PROJECT CONTENT [sheets]\n";
        return 2;
    }
    try {
        // The temporary set lives until Make returns, and so longer than all jobs that refer to
        // it.
        Set(words[1], words[2], isForSheets).Make();
    } catch (const std::exception& error) {
        std::cerr << "make_figures: " << error.what() << "\n";
        return 1;
    }
}
