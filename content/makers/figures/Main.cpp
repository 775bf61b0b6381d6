#include <cstdio>
#include "kit/Gltf.h"
#include "kit/Light.h"
#include "kit/Parallel.h"
#include "kit/Prune.h"
#include "units/Figure.h"
#include <glm/gtc/matrix_transform.hpp>

static Picture Shot(const Model& m, const std::string& clip, float time, Camera cam, int w, int h, int s, Lighting light) {
    const Clip* c = m.FindClip(clip);
    Pose pose = c ? c->Poses[std::min(size_t(time * Clip::Rate + 0.5f), c->Poses.size() - 1)] : m.RestPose();
    Rays rays;
    auto places = m.Places(pose);
    for (size_t i = 0; i < m.Parts.size(); i++) rays.Add(m.Parts[i].Skin, places[i]);
    rays.Build();
    return Render(rays, cam, light, w, h, s, [](float, float v) { return Mix(palette::Steel, palette::Slate, v); });
}

#include "places/Board.h"
static void ShowBoard(Board b, const char* name) {
    for (auto& p : b.Solid.Parts) p.Skin = Mesh::From(p.Solid);
    Bake(b.Solid, b.Light);
    size_t v = 0; for (auto& p : b.Solid.Parts) { v += p.Skin.Vertices.size(); std::printf("%s %zu  ", p.Name.c_str(), p.Skin.TriangleCount()); }
    std::printf("\n%s %zu triangles %zu vertices\n", name, b.Solid.TriangleCount(), v);
    Rays rays; auto places = b.Solid.Places(b.Solid.RestPose());
    for (size_t i = 0; i < b.Solid.Parts.size(); i++) rays.Add(b.Solid.Parts[i].Skin, places[i]);
    auto makers = AllFigures();
    int n = 0;
    for (auto& make : makers) {
        Figure f = make();
        for (auto& p : f.Solid.Parts) Prune(p.Solid), p.Skin = Mesh::From(p.Solid);
        Bake(f.Solid, {});
        const Clip* c = f.Solid.FindClip("idle");
        auto pl = f.Solid.Places(c->Poses[0]);
        bool foe = n >= 5;
        glm::vec3 at((n % 6) * 2.0f * 2 - 9 , 0, foe ? 3 - 2*(n%2) : -5 + 2*(n % 2));
        glm::mat4 m = glm::translate(glm::mat4(1), at) * glm::mat4_cast(glm::angleAxis(foe ? 3.14f : 0.0f, glm::vec3(0,1,0)));
        for (size_t i = 0; i < f.Solid.Parts.size(); i++) rays.Add(f.Solid.Parts[i].Skin, m * pl[i], 1);
        n++;
    }
    rays.Build();
    Lighting light; light.Game = true; light.Ambient = b.Ambient * b.AmbientIntensity; light.Fog = b.Fog; light.FogNear = b.FogNear; light.FogFar = b.FogFar;
    Camera cam{{0, 15.5f, -14.5f}, {0, 0, 1.0f}, 38};
    Render(rays, cam, light, 1600, 900, 2, [&](float, float) { return b.Fog; }).WritePng(std::string("/tmp/fig/board-") + name + ".png");
    Camera side{{-16, 21.5f, -16}, {-2, 0, -2}, 42};
    Render(rays, side, light, 1600, 900, 2, [&](float, float) { return b.Fog; }).WritePng(std::string("/tmp/fig/board-") + name + "2.png");
}

int main(int argc, char** argv) {
    SetJobs(4);
    std::string w = argc > 1 ? argv[1] : "";
    if (w == "road") return ShowBoard(MakeRoad(), "road"), 0;
    if (w == "crypt") return ShowBoard(MakeCrypt(), "crypt"), 0;
    if (w == "village") return ShowBoard(MakeVillage(), "village"), 0;
    std::string what = argc > 1 ? argv[1] : "fighter";
    for (auto& make : AllFigures()) {
        Figure f = make();
        if (f.Solid.Name != what) continue;
        for (auto& p : f.Solid.Parts) Prune(p.Solid), p.Skin = Mesh::From(p.Solid);
        Bake(f.Solid, {});
        std::printf("%s %zu triangles, run %.2f\n", what.c_str(), f.Solid.TriangleCount(), f.RunSpeed);
        for (auto& p : f.Solid.Parts) if (argc > 3) std::printf("  %s %zu\n", p.Name.c_str(), p.Skin.TriangleCount());
        Lighting light;
        light.Ground = true;
        if (argc > 2 && std::string(argv[2]) == "turn") {
            Picture sheet(1800, 1200);
            for (int i = 0; i < 6; i++) {
                float a = i * 1.0472f + 0.3f;
                Camera cam{{std::sin(a) * 5, 2.2f, std::cos(a) * 5}, {0, 1.0f, 0}, 28};
                sheet.Put(Shot(f.Solid, "idle", 0, cam, 600, 600, 2, light), i % 3 * 600, i / 3 * 600);
            }
            sheet.WritePng("/tmp/fig/turn.png");
        } else if (argc > 2 && std::string(argv[2]) == "face") {
            Picture sheet(1600, 800);
            Camera a{f.Face.From, f.Face.At, f.Face.View}, b{f.Bust.From, f.Bust.At, f.Bust.View};
            sheet.Put(Shot(f.Solid, f.Face.Clip, f.Face.Time, a, 800, 800, 3, light), 0, 0);
            sheet.Put(Shot(f.Solid, f.Bust.Clip, f.Bust.Time, b, 800, 800, 3, light), 800, 0);
            sheet.WritePng("/tmp/fig/face.png");
        } else {
            int n = 8, size = 240;
            Picture sheet(n * size, int(f.Solid.Clips.size()) * size);
            for (size_t c = 0; c < f.Solid.Clips.size(); c++)
                for (int i = 0; i < n; i++) {
                    const Clip& clip = f.Solid.Clips[c];
                    float t = clip.Loops ? clip.Length() * i / n : clip.Length() * i / (n - 1);
                    Camera cam{{-3.6f, 3.6f, 5.0f}, {0, 0.85f, 0}, 26};
                    sheet.Put(Shot(f.Solid, clip.Name, t, cam, size, size, 2, light), i * size, int(c) * size);
                    sheet.Label(clip.Name + " " + std::to_string(t).substr(0, 4), i * size + 5, int(c) * size + 5, palette::Parchment, 1);
                }
            sheet.WritePng("/tmp/fig/clips.png");
        }
    }
}
