/*
 * Turns authored objects into Steps. The first key of an object names the verb and its value
 * becomes the amount or the text; the other keys fill the remaining fields or go to More. ReadAll
 * keeps the order but drops objects that Read rejects, so a caller that must notice this has to
 * compare the counts.
 */
#include "battle/rules/Step.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

namespace {

constexpr std::pair<std::string_view, Step::Verb> Verbs[] = {
    {"heal", Step::Verb::Heal},       {"power", Step::Verb::Power},     {"draw", Step::Verb::Draw},
    {"discard", Step::Verb::Discard}, {"recover", Step::Verb::Recover}, {"fetch", Step::Verb::Fetch},
    {"damage", Step::Verb::Damage},   {"give", Step::Verb::Give},       {"lift", Step::Verb::Lift},
    {"push", Step::Verb::Push},       {"jump", Step::Verb::Jump},       {"swap", Step::Verb::Swap},
    {"ready", Step::Verb::Ready},     {"spawn", Step::Verb::Spawn},     {"ground", Step::Verb::Ground},
    {"break", Step::Verb::Break},     {"block", Step::Verb::Block},     {"leave", Step::Verb::Leave},
    {"sight", Step::Verb::Sight},
};
// ReadElement casts the position to Element, so both orders have to match.
constexpr std::array<std::string_view, 5> Elements{"fire", "holy", "ice", "storm", "unholy"};

}  // namespace

Element Step::ReadElement(const std::string& name) {
    const auto found = std::ranges::find(Elements, name);
    return found == Elements.end() ? Element::None : Element(found - Elements.begin());
}

std::optional<Step> Step::Read(const Json& authored) {
    if (authored.AsMembers().empty()) return {};
    // Only the first key is looked up as a verb: {"for": 1, "give": "Dazed"} gives no step.
    const auto& [name, value] = authored.AsMembers().front();
    const auto verb =
        std::ranges::find(Verbs, std::string_view(name), &std::pair<std::string_view, Verb>::first);
    if (verb == std::end(Verbs)) return {};

    Step step;
    step.Does = verb->second;
    // Int returns its argument if the value holds no number, so two different arguments give the
    // same result only for a real number.
    const bool isNumber = value.Int(0) == value.Int(1);
    if (isNumber)
        step.Amount = int(value.Int());
    else
        step.What = value.Text();
    const Tile nowhere = ReadTile("");
    // Without "at", the verb's own text is tried as a tile. At stays empty if the result is the
    // one for an empty text.
    const Tile at = ReadTile(authored.Has("at") ? authored["at"].Text() : step.What);
    if (at != nowhere) step.At = at;
    // The verb and "at" are already used and are skipped here. Any other key without a field is
    // kept in More, so a misspelt one causes no error.
    for (const auto& [key, more] : authored.AsMembers()) {
        if (key == "to")
            step.To = more.Text();
        else if (key == "if")
            step.If = more.Text();
        else if (key == "of")
            step.Of = more.Text();
        else if (key == "for")
            step.For = int(more.Int());
        else if (key == "element")
            step.Kind = ReadElement(more.Text());
        else if (key != "at" && key != name)
            step.More[key] = more;
    }
    return step;
}

std::vector<Step> Step::ReadAll(const Json& authored) {
    std::vector<Step> steps;
    for (const Json& one : authored.AsItems())
        if (auto step = Read(one)) steps.push_back(std::move(*step));
    return steps;
}
