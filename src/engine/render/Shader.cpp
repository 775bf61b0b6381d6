/*
 * Loads shader sources and compiles a program for each needed combination of options. Load keeps
 * one Shader per name; its constructor expands includes and collects the switches that the source
 * declares. Compiled then combines the global keywords with the switches that a material turns on,
 * and looks up or builds the matching program. Keywords and global values are shared by all
 * shaders, so a keyword has to be set before the call to Compiled that should see it.
 */
#include "engine/render/Shader.h"

#include "engine/core/AssetFiles.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/render/Material.h"
#include "engine/render/gl/Context.h"
#include "engine/render/gl/Program.h"

#include <map>
#include <set>
#include <unordered_map>

namespace engine {
namespace {

// Also ends files that include each other in a circle.
constexpr int DeepestInclude = 8;

// Replaces a shader whose file is missing or wrong: draws shapes in magenta.
constexpr const char* Plain = R"glsl(
#pragma cull off
PASS float light;
#ifdef VERTEX
void main() {
    gl_Position = ViewProjection * Place * vec4(Position, 1.0);
    light = 0.6 + 0.4 * Normal.y;
}
#else
void main() { Result = vec4(light, 0.0, light * 0.8, 1.0); }
#endif
)glsl";

std::set<std::string, std::less<>>& Keywords() {
    static std::set<std::string, std::less<>> keywords;
    return keywords;
}

size_t keywordState = 0;  // number of the current set of keywords: a set that comes back has its old number

std::map<int, glm::vec4>& Globals() {
    static std::map<int, glm::vec4> globals;
    return globals;
}

// Puts included files in place of their include lines. One that is missing or too deep makes the
// whole source fail, up through every including file.
std::optional<std::string> ReadSource(const std::string& file, int depth = 0) {
    auto text = ReadAsset("shaders/" + file);
    if (!text || depth > DeepestInclude) return {};
    constexpr std::string_view include = "#include \"";
    for (size_t at = text->find(include); at != std::string::npos; at = text->find(include, at)) {
        const size_t from = at + include.size(), to = text->find('"', from);
        if (to == std::string::npos) return {};
        const auto inner = ReadSource(text->substr(from, to - from), depth + 1);
        if (!inner) {
            LogError("Shader " + file + " includes " + text->substr(from, to - from) + ", which is missing");
            return {};
        }
        text->replace(at, to + 1 - at, *inner);
        // Skips the inserted text, whose own includes the inner call has already replaced.
        at += inner->size();
    }
    return text;
}

}  // namespace

// Programs owns the programs, by the text of their defines. Chosen is a quick table of pointers
// into it, in which several numbers may lead to the same program.
struct Shader::Variants {
    std::unordered_map<std::string, std::unique_ptr<Program>> Programs{};
    std::vector<const Program*> Chosen{};  // by the state of the keywords and the switches that are on
    uint32_t Context = 0;
};

Shader::Shader(std::string name) : _name(std::move(name)), _variants(std::make_unique<Variants>()) {
    if (auto source = ReadSource(_name + ".glsl")) {
        _source = std::move(*source);
    } else {
        LogError("There is no shader " + _name);
        _source = Plain;
    }
    _transparent = _source.find("#pragma transparent") != std::string::npos;
    constexpr std::string_view line = "#pragma switch ";
    for (size_t at = _source.find(line); at != std::string::npos; at = _source.find(line, at + 1)) {
        const size_t from = at + line.size();
        const auto words =
            SplitText(std::string_view(_source).substr(from, _source.find('\n', from) - from), ' ');
        if (words.size() == 2) _switches.push_back({std::string(words[0]), ValueNumber(words[1])});
    }
}
Shader::~Shader() = default;

// Shaders stay loaded until the program ends. A missing one is kept too, with the plain source, so
// its error is logged once and its file isn't tried again.
std::shared_ptr<Shader> Shader::Load(std::string_view name) {
    static std::map<std::string, std::shared_ptr<Shader>, std::less<>> known;
    if (const auto found = known.find(name); found != known.end()) return found->second;
    return known.emplace(std::string(name), std::make_shared<Shader>(std::string(name))).first->second;
}

// Finds whole words only: FOG is not found in FOGGY or USE_FOG, as letters, digits and underscores
// continue a word.
bool Shader::Has(std::string_view value) const {
    const auto isWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    for (size_t at = _source.find(value); at != std::string::npos; at = _source.find(value, at + 1)) {
        const size_t end = at + value.size();
        if ((at == 0 || !isWord(_source[at - 1])) && (end == _source.size() || !isWord(_source[end])))
            return true;
    }
    return false;
}

void Shader::SetGlobal(std::string_view name, glm::vec4 value) { Globals()[ValueNumber(name)] = value; }

const glm::vec4* Shader::FindGlobal(int name) {
    const auto found = Globals().find(name);
    return found == Globals().end() ? nullptr : &found->second;
}

glm::vec4 Shader::Global(std::string_view name) {
    const glm::vec4* value = FindGlobal(ValueNumber(name));
    return value ? *value : glm::vec4(0);
}

void Shader::SetKeyword(std::string_view name, bool on) {
    // Besides saving work, this makes sure that the erase below finds its entry.
    if (Keyword(name) == on) return;
    if (on)
        Keywords().emplace(name);
    else
        Keywords().erase(Keywords().find(name));
    // The empty set has 0, the starting value of keywordState. Turning on A gives 1, then B gives
    // 2; turning off A gives 3, and turning it on again brings back 2.
    static std::map<std::set<std::string, std::less<>>, size_t> states{{{}, 0}};
    keywordState = states.try_emplace(Keywords(), states.size()).first->second;
}

bool Shader::Keyword(std::string_view name) { return Keywords().contains(name); }

const Program* Shader::Compiled(const Material* material) const {
    if (gl::Context() == 0) return nullptr;
    size_t on = 0;
    for (size_t i = 0; material && i < _switches.size(); ++i) {
        const glm::vec4* value = material->Value(_switches[i].Value);
        if ((value && *value != glm::vec4(0)) || material->Picture(_switches[i].Value)) on |= size_t{1} << i;
    }
    // The pointers lead to programs of the former context, so they have to be looked up again.
    if (gl::Renew(_variants->Context)) _variants->Chosen.clear();
    // The switches take the low bits: with 2 switches, keyword state 3 and only the second switch
    // on, this is 12 + 2 = 14. Each further switch doubles the table.
    const size_t number = (keywordState << _switches.size()) + on;
    if (number >= _variants->Chosen.size()) _variants->Chosen.resize(number + 1);
    const Program*& chosen = _variants->Chosen[number];
    if (chosen) return chosen;
    std::string defines;
    // Leaves out keywords that the source doesn't mention, so that changing them leads back to a
    // program that already exists. The set is sorted, so equal sets give equal text.
    for (const std::string& keyword : Keywords())
        if (Has(keyword)) defines += "#define " + keyword + "\n";
    for (size_t i = 0; i < _switches.size(); ++i)
        if ((on >> i & 1u) != 0) defines += "#define " + _switches[i].Keyword + "\n";
    std::unique_ptr<Program>& program = _variants->Programs[defines];
    if (!program || program->Context != gl::Context()) {
        program = std::make_unique<Program>(_name, _source, defines);
        // The replacement is stored under the same defines, so a faulty shader isn't compiled
        // again in every frame.
        if (!program->Works()) program = std::make_unique<Program>(_name + " (plain)", Plain, "");
    }
    return chosen = program.get();
}

}  // namespace engine
