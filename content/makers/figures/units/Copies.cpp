/*
 * Turns finished heroes into two-coloured copies: each maker builds its hero in full and hands it
 * to Copy, which repaints the parts and the portraits but leaves poses, clips and part order
 * alone.
 */
#include "figures/units/Figure.h"

// The heroes as copies on folded paper: all colours become ink or paper, and ink soaks up from the feet.
namespace {
Figure Copy(Figure figure) {
    Model& model = figure.Solid;
    model.Name += "_copy";
    const Colour ink = Hex(0x1E2468), paper = Hex(0xF6F0DC);
    const std::vector<glm::mat4> places = model.Places(model.RestPose());
    for (size_t i = 0; i < model.Parts.size(); ++i) {
        const float soaks = model.Parts[i].Name.starts_with("Weapon") ? 0 : 0.52f;
        model.Parts[i].Solid =
            model.Parts[i]
                .Solid
                .Tinted([&](glm::vec3 at, Colour was) {
                    // Points are local to their part, so the rest-pose matrix is needed to get the
                    // height within the whole figure. A light of 1 stays pure paper above 1.55,
                    // but below 0.40 it drops to 0.48, which gives about 61 percent paper.
                    const float height = (places[i] * glm::vec4(at, 1)).y,
                                wet = 1 - glm::smoothstep(0.40f, 1.55f, height),
                                light = glm::dot(was.Parts(), glm::vec3(0.3f, 0.55f, 0.15f));
                    return Mix(ink, paper, glm::smoothstep(0.24f, 0.66f, light - soaks * wet));
                })
                .Creased(0);
    }
    figure.Rival.reset();
    figure.Face.Behind = figure.Bust.Behind = Portrait::Scene::Rays;
    figure.Face.Near = Hex(0xC8C0A8);
    figure.Face.Far = ink;
    return figure;
}
}  // namespace

Figure MakeFighterCopy() { return Copy(MakeFighter()); }
Figure MakeArcherCopy() { return Copy(MakeArcher()); }
Figure MakeMageCopy() { return Copy(MakeMage()); }
Figure MakePriestCopy() { return Copy(MakePriest()); }
Figure MakeRogueCopy() { return Copy(MakeRogue()); }
