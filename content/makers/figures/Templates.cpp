/*
 * Writes the XML templates from which the client builds boards, obstacles and figures. Each
 * overload of Template joins fragments from the helpers and lets Object wrap them; a helper whose
 * feature is absent returns an empty string, so its result can be appended unchecked. For a
 * figure, VoiceOf picks a row of the table first, and this row then decides the sounds, the
 * animator and where the clip player goes. Text is inserted as it is, so names must not contain
 * quotes or angle brackets, and the paths rely on the part names of the models.
 */
#include "figures/Templates.h"

#include "figures/Catalogue.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace {

// Turns "tree_autumn" into "Tree autumn".
std::string Title(std::string name) {
    for (char& letter : name)
        if (letter == '_') letter = ' ';
    // An empty name stays empty: name[0] is then the closing null character, which toupper leaves
    // alone.
    name[0] = char(std::toupper(name[0]));
    return name;
}

// Without a slash rfind returns npos, and npos + 1 wraps to 0, so the whole name is kept.
std::string FileName(const std::string& model) { return model.substr(model.rfind('/') + 1); }

// `component` is pasted straight into the tag, so it may bring attributes along, as in
// GameMapObjectTag Label="fire".
std::string At(const std::string& part, const std::string& component) {
    return fmt::format("        <at path=\"{}\"><{}/></at>\n", part, component);
}

// How a figure sounds, what it shoots, and what moves it. `Weapon` is a type whose sounds the client knows: a
// figure with such a weapon needs no swing sounds of its own.
struct Voice {
    // Each row sets either Weapon or Swing, never both. Swing, Kind and Steps are parts of sound
    // names: "claw" with 3 Swings stands for swing_claw_1 to swing_claw_3. A new Swing also needs
    // an entry in StrokeOf, or writing the template throws.
    std::string_view Figure, Weapon, Swing;
    int Swings;
    std::string_view Kind, Steps;
    std::string_view Shot{};  // the template of the effect that flies to the target
    std::string_view Animator = "SimpleAnimator";
};
// Fields left out at the end of a row keep their defaults. A row that names an Animator but shoots
// nothing must therefore pass an empty Shot, as "treant" does.
constexpr Voice Voices[]{{"fighter", "Sword", "", 0, "human", "armour"},
                         {"archer", "Arrow", "", 0, "human", "boots", "Arrow"},
                         {"mage", "", "staff", 2, "human", "boots", "Fireball"},
                         {"priest", "Hammer", "", 0, "human", "boots", "Sunbolt"},
                         {"rogue", "Sword", "", 0, "human", "boots", "Dagger"},
                         {"goblin", "Sword", "", 0, "beast", "boots", "Dagger"},
                         {"ogre", "Hammer", "", 0, "beast", "boots"},
                         {"wolf", "", "claw", 3, "beast", "claws"},
                         {"wraith", "", "sword", 3, "soft", "soft", "Shadowbolt"},
                         {"bandit", "Sword", "", 0, "human", "boots"},
                         {"skeleton", "Sword", "", 0, "bones", "bones"},
                         {"slinger", "", "staff", 2, "human", "boots", "Stone"},
                         {"witch", "", "staff", 2, "human", "soft", "Shadowbolt"},
                         {"thresher", "Hammer", "", 0, "human", "armour"},
                         {"snipe", "Sword", "", 0, "human", "boots"},
                         {"tallow", "", "staff", 2, "human", "soft", "Fireball"},
                         {"sexton", "", "sword", 3, "soft", "soft", "Shadowbolt"},
                         {"brannoc", "Hammer", "", 0, "human", "boots"},
                         {"marl", "Sword", "", 0, "human", "soft", "Dagger"},
                         {"orla", "", "staff", 2, "soft", "soft", "Sunbolt"},
                         {"ferryman", "", "staff", 2, "soft", "boots"},
                         {"copyist", "", "staff", 2, "human", "boots", "Shadowbolt"},
                         {"slime", "", "claw", 3, "soft", "soft"},
                         {"spider", "", "claw", 3, "insect", "insect"},
                         {"mimic", "", "hammer", 3, "wood", "wood"},
                         {"arm", "", "arm", 2, "soft", "soft", "Frostbolt", "TentacleAnimator"},
                         {"treant", "", "hammer", 3, "wood", "wood", "", "StateMachineAnimator"},
                         {"lord", "", "sword", 3, "human", "soft", "Shadowbolt"},
                         {"champion", "Sword", "", 0, "human", "armour"},
                         {"mapmaker", "", "staff", 2, "human", "boots", "Sunbolt"},
                         {"default", "", "staff", 2, "human", "boots"}};

// Seconds from the start of an attack's sound to the blow in it, or to its loudest moment if only a swing
// through the air is heard.
float StrokeOf(const Voice& voice) {
    // The empty entry serves the figures with a Weapon, whose sounds the client picks itself.
    constexpr std::pair<std::string_view, float> strokes[]{
        {"", 0.075F}, {"sword", 0.14F}, {"hammer", 0.23F}, {"claw", 0.11F}, {"staff", 0.18F}, {"arm", 0.28F}};
    for (const auto& [swing, stroke] : strokes)
        if (swing == voice.Swing) return stroke;
    throw std::runtime_error(fmt::format("no stroke of the swing {}", voice.Swing));
}

const Voice& VoiceOf(const std::string& figure) {
    // The copy of a hero sounds like him.
    const std::string_view who = std::string_view(figure).substr(0, figure.find("_copy"));
    for (const Voice& voice : Voices)
        if (voice.Figure == who) return voice;
    throw std::runtime_error("no voice for the figure " + figure);
}

// An attribute that lists the sounds stem_1 to stem_n; empty if `count` is 0.
std::string Sounds(std::string_view field, const std::string& stem, int count) {
    // The result begins with a space, so that it can follow another attribute directly. With a
    // count of 0 the whole attribute disappears instead of staying as an empty list.
    std::string names;
    for (int i = 1; i <= count; ++i) names += fmt::format("{}sounds/{}_{}", i > 1 ? "; " : "", stem, i);
    return names.empty() ? "" : fmt::format(" {}=\"{}\"", field, names);
}

std::string Object(const std::string& name, const std::string& content) {
    return fmt::format("<template>\n    <object name=\"{}\">\n{}    </object>\n</template>\n", name, content);
}

// Puts a template on each point that is named after it: "Flame0", "Beacon2".
std::string Carried(const Model& solid) {
    // Only parts without faces count as points; a visible part called "Flame" gets no template.
    // None of the three names begins with another, so a part matches at most once.
    std::string content;
    for (const Model::Part& point : solid.Parts)
        for (const char* name : {"Flame", "Beacon", "Night"})
            if (point.Solid.Faces.empty() && point.Name.starts_with(name))
                content += fmt::format("<at path=\"{}\"><use template=\"{}\"/></at>", point.Name, name);
    return content;
}

// The object for a part that moves, and for its later stages. `model` is the board's model.
std::string Moving(const BoardPart& part, const std::string& model) {
    const std::string& name = part.Solid.Name;
    std::string stages, content;
    // Appends one stage to both lists, so that the names in LevelStages and the objects below keep
    // the same order. A part "Gate" with the later stage "GateOpen" yields "Gate; GateOpen".
    const auto add = [&](const Model& solid, const std::string& player) {
        stages += (stages.empty() ? "" : "; ") + solid.Name;
        content += fmt::format(
            "            <object name=\"{0}\"><ModelInstance Model=\"{1}/{0}\"/>{2}{3}</object>\n",
            solid.Name, model, player, Carried(solid));
    };
    // Clip player and sound go only to the first stage; the later ones show their model and what
    // it carries.
    std::string player = part.Solid.FindClip("idle") ? "<ClipPlayer First=\"idle\"/>" : "<ClipPlayer/>";
    if (!part.Sound.empty())
        player += fmt::format("<AudioSource Clip=\"{}\" Loop=\"true\" PlayOnAwake=\"true\"/>", part.Sound);
    add(part.Solid, player);
    for (const Model& later : part.Later) add(later, "");
    // A part without later stages gets no progress component, since it has nothing to switch
    // between.
    const std::string changes =
        part.Later.empty()
            ? ""
            : fmt::format("<LevelTemplateModifierProgress Index=\"{}\" LevelStages=\"{}\"/>", name, stages);
    // The outer object bears the same name as its first stage. The board's list of animated
    // objects counts on this when it writes paths such as "Gate/Gate".
    return fmt::format(
        "        <object name=\"{}\" at=\"{} {} {}\" turn=\"0 {} 0\">{}{}\n{}        </object>\n", name,
        part.At.x, part.At.y, part.At.z, part.Turn, part.IsOption ? "<LevelTemplateOption/>" : "", changes,
        content);
}

// The component that plays the model, with the times of its clips.
std::string Moved(const Voice& voice, const Model& solid) {
    // Both clips are dereferenced unchecked, so each figure must have "run" and "attack_03".
    const Clip &run = *solid.FindClip("run"), &swing = *solid.FindClip("attack_03");
    // Humans and beasts have three sounds of pain and two of death, all other kinds two and one.
    // The counts must match the sound files, since names are built from them.
    const bool hasMany = voice.Kind == "human" || voice.Kind == "beast";
    const bool hasStates = voice.Animator == "StateMachineAnimator";
    // In the middle of the swing the figure waits until the server has confirmed the attack. The sound starts
    // `wait` seconds later, so that its blow is heard at the hit. For a model with states the sound starts
    // without this delay.
    const float middle = swing.Strike / 2, wait = std::max(middle - StrokeOf(voice), 0.0F);
    std::string content = fmt::format(
        "        <{} RunSpeed=\"{:.2f}\" AttackHitTime=\"{:.2f}\" AttackEndTime=\"{:.2f}\" "
        "AttackSoundTime=\"{:.2f}\"{}\n"
        "                       {}{}{} SoundWalk=\"sounds/walk_{}\"",
        voice.Animator, run.Stride, swing.Strike, swing.Length(), middle,
        hasStates
            ? ""
            : fmt::format(
                  " AttackSoundDelay=\"{:.3f}\" IdleFade=\"0.15\" RunFade=\"0.1\" AttackFade=\"0.08\"", wait),
        Sounds("SoundAttack", fmt::format("swing_{}", voice.Swing), voice.Swings),
        Sounds("SoundTakeHit", fmt::format("hurt_{}", voice.Kind), hasMany ? 3 : 2),
        Sounds("SoundDie", fmt::format("die_{}", voice.Kind), hasMany ? 2 : 1), voice.Steps);
    if (!hasStates && solid.FindClip("stand_up")) content += " StandUpAnimation=\"stand_up\"";
    // Model and Shadow in this list are the objects that Template creates under the anchor;
    // renaming them there means changing them here as well.
    if (voice.Animator == "TentacleAnimator")
        content +=
            "\n                       DeathSpeed=\"3\" AnimationsExtra=\"ArmRight; ArmLeft\" Gate=\"Gate\" "
            "Explosion=\"Burst\" "
            "ShrinkTransforms=\"Model; ArmRight; ArmLeft; Shadow\"\n                       "
            "SoundCharge=\"sounds/charge\" SoundExplosion=\"sounds/explosion\"";
    // Closes the animator's tag. Whatever is added above must be an attribute, whatever is added
    // below an element of its own.
    content += "/>\n";
    if (solid.FindClip("idle_shield_down"))
        content += "        <ShieldDownAnimation ShieldDownAnimationName=\"idle_shield_down\"/>\n";
    // A model with states plays an animation when it enters a battle; all others grow.
    if (!hasStates)
        content += "        <GameHeroSpawnOptions GrowTime=\"0.4\"/>\n";
    else
        content += fmt::format(
            "        <GameHeroSpawnOptions SpawnAnimation=\"true\"/><ClipPlayer First=\"idle\" "
            "Fade=\"0.15\"/><Animator Controller=\"{}\"/>\n",
            Title(solid.Name));
    return content;
}

// A figure wears one of its shades: the one whose number the server gives, so that neighbours differ, or else
// a random one. Its size varies a little. Nothing else differs from its portrait.
std::string Shaded(const Figure& figure) {
    if (figure.Shades.empty()) return "";
    // Only parts with faces can take a colour, so mere points are left out of the renderers.
    std::string all, surfaces, parts;
    for (const Model::Part& part : figure.Solid.Parts)
        if (!part.Solid.Faces.empty()) surfaces += (surfaces.empty() ? "" : "; ") + part.Name;
    const auto add = [&](const std::string& name, const std::string& colours) {
        parts += fmt::format(
            "                    <object name=\"{0}\"><ColorVariance ShortID=\"{0}\" Colors=\"{1}\"\n"
            "                        Renderers=\"{2}\"/></object>\n",
            name, colours, surfaces);
    };
    // The name of an option is its position in Shades, so a new order changes which shade a number
    // from the server selects. Two shades A and B give "0" with "A; A", "1" with "B; B" and
    // "Drawn" with "A; B".
    for (size_t i = 0; i < figure.Shades.size(); ++i) {
        const std::string shade = Code(figure.Shades[i]);
        all += (all.empty() ? "" : "; ") + shade;
        add(std::to_string(i), shade + "; " + shade);  // twice, since ColorVariance ignores a list of one
    }
    // "Drawn" is the group's default option: with all shades in its list, it covers the case that
    // no number was given.
    add("Drawn", all);
    return fmt::format(
        "                <ScaleVariance Offset=\"1\" ScaleDelta=\"0.06\"/>\n"
        "                <object name=\"Shades\"><MeshVarianceGroup ShortID=\"shade\" GroupName=\"shade\" "
        "DefaultOption=\"Drawn\"/>\n"
        "{}                </object>\n",
        parts);
}

// Colours the clothes of a hero whom another player leads into battle. Face, hands and weapon stay as they
// are.
std::string Clothed(const Figure& figure) {
    if (!figure.Rival) return "";
    std::string clothes;
    for (const Model::Part& part : figure.Solid.Parts) {
        constexpr std::string_view own[]{"Head",  "Hand",  "Weapon", "String",
                                         "Arrow", "Braid", "Beard",  "Halo"};
        // Prefixes are compared, so "HandLeft" counts as a hand. A new part of the body whose name
        // begins otherwise would be coloured like clothes, unless its prefix is added to the list.
        const bool isOwn = std::ranges::any_of(own, [&](auto name) { return part.Name.starts_with(name); });
        if (!isOwn && !part.Solid.Faces.empty()) clothes += (clothes.empty() ? "" : "; ") + part.Name;
    }
    // The colour is given twice for the same reason as in Shaded: a list of one would be ignored.
    return fmt::format(
        "                <object name=\"Clothes\"><MeshVarianceGroup ShortID=\"clothes\" "
        "GroupName=\"clothes\"/>\n"
        "                    <object name=\"rival\"><ColorVariance ShortID=\"rival\" Colors=\"{0}; {0}\"\n"
        "                        Renderers=\"{1}\"/></object>\n"
        "                </object>\n",
        Code(*figure.Rival), clothes);
}

// Shows one of the obstacle's bodies, in one of several shades, and in a slightly different size.
std::string Varied(const Obstacle& obstacle, const std::string& model) {
    // An obstacle with a single body gets no variation at all, neither in colour nor in size.
    if (obstacle.Looks.empty()) return "";
    // The model's own "Body" comes first, and the other looks start inactive, so exactly one body
    // is visible before a choice is made. A look is switched as a whole but coloured at its inner
    // part: "Body2" goes into Meshes, "Body2/Shape" into Renderers.
    std::string bodies = "Body", surfaces = bodies, others;
    for (const Model& look : obstacle.Looks) {
        bodies += "; " + look.Name;
        surfaces += fmt::format("; {}/Shape", look.Name);
        others += fmt::format(
            "            <object name=\"{0}\" active=\"false\"><ModelInstance Model=\"{1}/{0}\"/></object>\n",
            look.Name, model);
    }
    return fmt::format(
        "        <at path=\"RotateObject\"><MeshVariance Offset=\"1\" Meshes=\"{}\"/>\n"
        "            <ColorVariance Offset=\"2\" Colors=\"#FFFFFF; #F6EACB; #DDE9F2; #E4EED4; #F2DDD2\" "
        "Renderers=\"{}\"/><ScaleVariance Offset=\"3\" ScaleDelta=\"0.07\"/>\n{}        </at>\n",
        bodies, surfaces, others);
}

// Adds a flickering light to each flame: lamps whose light is more red than blue.
std::string Lamplights(const Board& board) {
    std::string content;
    int lamps = 0;
    for (const BakedLight::Lamp& lamp : board.Light.Lamps) {
        // Lamps with equal or more blue are skipped before the counter rises, so the flames are
        // numbered Lamp0, Lamp1 and so on without gaps.
        if (lamp.Glow.Red <= lamp.Glow.Blue) continue;
        // The flame grows with the reach of its light: a reach of 4 gives a size of 1.4 by 1.8.
        content += fmt::format(
            "        <use template=\"battle/figures/looks/Lamplight\" name=\"Lamp{}\" at=\"{:.2f} {:.2f} "
            "{:.2f}\">"
            "<ParticlePlayer Size=\"{:.1f} {:.1f}\"/></use>\n",
            lamps, lamp.At.x, lamp.At.y, lamp.At.z, 0.35f * lamp.Reach, 0.45f * lamp.Reach);
        ++lamps;
    }
    return content;
}

// Lightning behind the clouds: it brightens the board only a little, so that texts stay readable.
std::string Storm(const Board& board) {
    if (!board.HasStorms) return "";
    // The flash takes a pale blue into the ambient colour with a weight of 0.35 and raises the
    // intensity by 14 percent, for example from 0.80 to 0.91.
    return fmt::format(
        "        <object name=\"storm\"><LevelTemplateOption/><AmbientLightFlicker TargetColor=\"{}\" "
        "TargetIntensity=\"{:.2f}\"\n            InitialDelay=\"5\" RandomInterval=\"14 32\" "
        "RandomDuration=\"0.12 0.25\" Sound=\"sounds/thunder_1; sounds/thunder_2\"/></object>\n",
        Code(Mix(board.Ambient, Colour(0.86f, 0.92f, 1), 0.35f)), board.AmbientIntensity * 1.14f);
}

}  // namespace

std::string Template(const Board& board, const std::string& model) {
    // Each name appears twice in its path, because Moving nests the first stage in an object of
    // the same name, and the clip player sits on that inner one.
    std::string players;
    for (const BoardPart& part : board.Moving)
        players += fmt::format("{0}{1}/{1}", players.empty() ? "" : "; ", part.Solid.Name);
    std::string content =
        fmt::format("        <LevelTemplate SizeX=\"{}\" SizeY=\"{}\"{}{}/>\n", board.SizeX, board.SizeY,
                    players.empty() ? "" : " AnimationObjects=\"" + players + "\"",
                    board.Edges.Parts.empty() ? "" : " Edges=\"Edges\"");
    for (const char* side : {"North", "South", "East", "West"})
        content += fmt::format("        <LevelObject Name=\"{0}\" WorldObject=\"{0}\"/>\n", side);
    content += fmt::format("        <AudioSource Clip=\"{}\" Loop=\"true\" PlayOnAwake=\"true\"/>\n",
                           board.Ambience);
    // The board's shadows are painted into its colours.
    content += fmt::format("        <ModelInstance Model=\"{}\" Shadow=\"false\"/>\n", model);
    // An option that is no part of the fixed model is passed over, as its path would lead nowhere.
    // Moving parts and the storm write their own LevelTemplateOption.
    for (const std::string& option : board.Options())
        if (board.Solid.Find(option) >= 0) content += At(option, "LevelTemplateOption");
    for (const Model::Part& part : board.Solid.Parts)
        if (part.Name.starts_with("Fire")) content += At(part.Name, "GameMapObjectTag Label=\"fire\"");
    for (const BoardPart& part : board.Moving) content += Moving(part, model);
    // The object starts inactive, and LevelTemplate refers to it by name. Both places test the
    // same condition, so that the attribute never names a missing object.
    if (!board.Edges.Parts.empty())
        content += fmt::format(
            "        <object name=\"Edges\" active=\"false\"><ModelInstance Model=\"{}/Edges\" "
            "Shadow=\"false\"/></object>\n",
            model);
    // A call is a switch with two stages. "Quiet" is empty; "Heard" plays its sound as soon as it
    // becomes active. The call's name serves as object name, index and sound name at once.
    for (const std::string& call : board.Calls)
        content += fmt::format(
            "        <object name=\"{0}\"><LevelTemplateModifierProgress Index=\"{0}\" LevelStages=\"Quiet; "
            "Heard\"/>\n"
            "            <object name=\"Quiet\"/>\n"
            "            <object name=\"Heard\"><AudioSource Clip=\"sounds/{0}\" "
            "PlayOnAwake=\"true\"/></object>\n"
            "        </object>\n",
            call);
    content += Lamplights(board) + Storm(board);
    // These are the same ambient and fog values with which sheets::Battle lights its pictures, so
    // a change to the board shows in both.
    content += fmt::format(
        "        <object name=\"light\"><LevelTemplateOptionLighting AmbientColor=\"{}\" "
        "AmbientIntensity=\"{:.2f}\"\n            Fog=\"true\" FogColor=\"{}\" FogNear=\"{}\" "
        "FogFar=\"{}\"/></object>\n",
        Code(board.Ambient), board.AmbientIntensity, Code(board.Fog), board.FogNear, board.FogFar);
    // The object is named after the last piece of the path only, while references to models use
    // the full path.
    return Object(FileName(model), content);
}

std::string Template(const Obstacle& obstacle, const std::string& model) {
    // Shared by both branches below. The bool is written as "true" or "false".
    const std::string own =
        fmt::format("Name=\"{}\" Size=\"{} {}\" BlockLOS=\"{}\"", Title(obstacle.Solid.Name), obstacle.SizeX,
                    obstacle.SizeY, obstacle.BlocksSight);
    // Without a visible model there is no part to speak from, so the point is created here, one
    // unit above the ground. A visible obstacle must bring its own "Speech" part instead.
    if (!obstacle.IsSeen())
        return Object(FileName(model),
                      fmt::format("        <GameObstacle {}/>\n        <object name=\"Speech\" at=\"0 1 0\">"
                                  "<GameMapObjectTag Label=\"speech\"/></object>\n",
                                  own));
    std::string content = fmt::format("        <GameObstacle {} RotateObject=\"RotateObject\"/>\n", own);
    content += fmt::format("        <ModelInstance Model=\"{}\"/>\n", model);
    content += Varied(obstacle, model);
    content += At("Speech", "GameMapObjectTag Label=\"speech\"");
    // The animator starts switched off and the splinters inactive, so the obstacle stands whole
    // until it is destroyed.
    if (obstacle.Breaks)
        content +=
            "        <Animator Controller=\"Breaking\" on=\"false\"/><GameObstacleDestroyer Animator=\".\" "
            "SoundClips=\"sounds/die_banner_1\"/>\n        <use template=\"Splinters\" name=\"Splinters\" "
            "active=\"false\"/>\n";
    // Find gives an index, and 0 is a valid one, so the test is for >= 0. The names must match
    // exactly here, whereas a board tags each part that begins with "Fire".
    if (obstacle.Solid.Find("Lamp") >= 0)
        content += "        <at path=\"Lamp\"><use template=\"battle/figures/looks/Lamplight\"/></at>\n";
    if (obstacle.Solid.Find("Fire") >= 0) content += At("Fire", "GameMapObjectTag Label=\"fire\"");
    return Object(FileName(model), content);
}

std::string Template(const Figure& figure, const std::string& model) {
    const Model& solid = figure.Solid;
    // Throws for a figure without a row in the table, so a new figure needs one before its
    // template can be written.
    const Voice& voice = VoiceOf(solid.Name);
    // Column 3 of a matrix holds the translation, so this is the height of the speech point in the
    // rest pose. The part must exist, since its index is used unchecked.
    const float height = solid.Places(solid.RestPose())[size_t(solid.Find("Speech"))][3].y;
    std::string content = fmt::format(
        "        <GameHero Name=\"{}\" Anchor=\"Anchor\" SpeechTransform=\"Speech\" "
        "RangeOrigin=\"RangeOrigin\"\n"
        "                  RangeTarget=\"RangeTarget\" Shadow=\"Shadow\"{} IncludePortrait=\"{}\"/>\n",
        Title(solid.Name),
        voice.Shot.empty() ? "" : fmt::format(" RangeAttackEffect=\"template:{}\"", voice.Shot),
        solid.Name != "default");
    content += Moved(voice, solid);
    // The box reaches from the ground to the speech point: a height of 2 gives the centre 1 and
    // the size 2.
    content += fmt::format("        <BoxCollider Center=\"0 {:.2f} 0\" Size=\"1.3 {:.2f} 1.3\"/>\n",
                           height / 2, height);
    std::string weapon;
    // The sound type is written only for figures with a Weapon. The others get their swing sounds
    // from Moved, though they may still carry a weapon part.
    if (solid.Find("Weapon") >= 0) {
        weapon = "                <at path=\"Weapon\"><ModelElement Tag=\"weapon\"/>";
        if (!voice.Weapon.empty()) weapon += fmt::format("<WeaponMod WeaponSoundType=\"{}\"/>", voice.Weapon);
        weapon += "</at>\n";
    }
    // Shades, clothes and weapon go inside "Model", since their paths are relative to it. A figure
    // with a state machine gets no clip player here, because Moved has already put one on the
    // outer object.
    content += fmt::format(
        "        <object name=\"Anchor\">\n"
        "            <object name=\"Model\"><ModelInstance Model=\"{}\"/>{}\n{}"
        "            </object>\n{}"
        "            <object name=\"Shadow\" at=\"0 0.02 0\" turn=\"90 0 0\"><SpriteRenderer "
        "Sprite=\"Heroes/shadow\" "
        "Size=\"1.6 1.6\"/></object>\n"
        "        </object>\n",
        model, voice.Animator == "StateMachineAnimator" ? "" : "<ClipPlayer First=\"idle\"/>",
        Shaded(figure) + Clothed(figure) + weapon,
        voice.Animator == "TentacleAnimator" ? "            <use template=\"RiverArms\"/>\n" : "");
    return Object(FileName(model), content);
}
