#include "engine/render/gl/Program.h"

#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/render/Material.h"
#include "engine/render/gl/Context.h"
#include "engine/render/gl/Frame.h"

#include <string_view>

namespace engine {
namespace {

// Declarations that every shader file can use. The block `Frame` mirrors gl/Frame.h.
constexpr std::string_view Prelude = R"glsl(
precision highp float;
precision highp int;
precision mediump sampler2D;
layout(std140) uniform Frame {
    mat4 ViewProjection;
    vec4 CameraPosition;
    vec4 CameraForward;
    vec4 SunDirection;
    vec4 SunColor;
    vec4 SkyColor;
    vec4 GroundColor;
    vec4 FogColor;
    vec4 FogRange;
    vec4 ShadowGround;
    vec4 LightCount;
    vec4 LightPlace[4];
    vec4 LightColor[4];
};
uniform mat4 Place;
uniform vec4 Tint;
#ifdef VERTEX
#define PASS out
layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec2 Uv;
layout(location = 3) in vec4 VertexTint;
layout(location = 4) in vec2 Local;
#else
#define PASS in
layout(location = 0) out vec4 Result;
#endif
)glsl";

// Returns the shader object, which the caller must delete, or 0 after logging the error and
// deleting the object here.
GLuint Compile(GLenum stage, const std::string& source, const std::string& name) {
    const GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint works = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &works);
    if (works) return shader;
    std::string log(4000, '\0');
    GLsizei length = 0;
    glGetShaderInfoLog(shader, static_cast<GLsizei>(log.size()), &length, log.data());
    // Cuts the buffer to what was written, or the message would drag a tail of zero characters
    // along. A log longer than the buffer arrives shortened.
    log.resize(static_cast<size_t>(length));
    LogError("Shader " + name + (stage == GL_VERTEX_SHADER ? ", vertices: " : ", pixels: ") + log);
    glDeleteShader(shader);
    return 0;
}

// Reads "#pragma value _Brightness 1", the default of a value that neither the material nor
// Shader::SetGlobal sets.
glm::vec4 Otherwise(const std::string& source, const std::string& value) {
    // The space at the end keeps a search for _Bright from finding the line of _Brightness.
    const std::string line = "#pragma value " + value + " ";
    const size_t at = source.find(line);
    if (at == std::string::npos) return glm::vec4(0);
    const size_t from = at + line.size();
    // On a last line without a line break, find returns npos; the length is then still larger than
    // the rest, and substr stops at the end of the source.
    const auto numbers = ParseNumbers(std::string_view(source).substr(from, source.find('\n', from) - from));
    // A single number fills all four parts, several fill them from the front and leave zeros: 1
    // gives (1, 1, 1, 1), while 1 and 2 give (1, 2, 0, 0). Numbers after the fourth are ignored,
    // and a line that doesn't parse gives zeros.
    glm::vec4 found(numbers && numbers->size() == 1 ? (*numbers)[0] : 0);
    for (size_t i = 0; numbers && i < numbers->size() && i < 4; ++i)
        found[static_cast<int>(i)] = (*numbers)[i];
    return found;
}

}  // namespace

Program::Program(const std::string& name, const std::string& source, const std::string& defines)
    : Context(gl::Context()) {
    const auto whole = [&](const char* stage) {
        // The version has to be the very first line, and the stage must be defined before the
        // prelude, which tests VERTEX. The #line directive restarts the count, so that line
        // numbers in error logs match the shader's own source.
        return "#version 300 es\n#define " + std::string(stage) + "\n" + defines + std::string(Prelude) +
               "#line 1\n" + source;
    };
    const GLuint vertex = Compile(GL_VERTEX_SHADER, whole("VERTEX"), name);
    // After a failed vertex stage the pixel stage isn't compiled, so a mistake in shared code is
    // logged once.
    const GLuint pixel = vertex ? Compile(GL_FRAGMENT_SHADER, whole("PIXEL"), name) : 0;
    if (vertex && pixel) {
        Native = glCreateProgram();
        glAttachShader(Native, vertex);
        glAttachShader(Native, pixel);
        glLinkProgram(Native);
        GLint works = 0;
        glGetProgramiv(Native, GL_LINK_STATUS, &works);
        if (!works) {
            LogError("Shader " + name + " does not link: its stages disagree");
            glDeleteProgram(Native);
            Native = 0;
        }
    }
    // Deleting 0 does nothing, so failed stages need no check. A shader that is still attached
    // lives on until its program is deleted.
    glDeleteShader(vertex);
    glDeleteShader(pixel);
    if (Native) Ask(source);
    CullsBack = source.find("#pragma cull off") == std::string::npos;
    TestsDepth = source.find("#pragma depth off") == std::string::npos;
}

Program::~Program() {
    // Program numbers mean something only within their context. After a change of context the same
    // number could belong to another program, which must not be deleted.
    if (Native != 0 && Context == gl::Context()) glDeleteProgram(Native);
}

void Program::Ask(const std::string& source) {
    // glUniform1i below writes to the current program, so this one has to be current first. It
    // remains current afterwards.
    glUseProgram(Native);
    if (const GLuint block = glGetUniformBlockIndex(Native, "Frame"); block != GL_INVALID_INDEX)
        glUniformBlockBinding(Native, block, gl::FrameBinding);
    PlaceLocation = glGetUniformLocation(Native, "Place");
    TintLocation = glGetUniformLocation(Native, "Tint");
    GLint count = 0;
    glGetProgramiv(Native, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[128] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(Native, static_cast<GLuint>(i), sizeof text, nullptr, &size, &type, text);
        // Members of the block Frame are listed as uniforms too, but have no location of their own
        // and give -1.
        const int location = glGetUniformLocation(Native, text);
        // Values of materials begin with an underscore; the engine sets all others.
        if (location < 0 || text[0] != '_') continue;
        if (type == GL_SAMPLER_2D) {
            // Units follow the order in which samplers are found: the first gets 0, the next 1.
            // The program remembers them, so setting them once is enough.
            const int unit = static_cast<int>(Samplers.size());
            const int place = glGetUniformLocation(Native, (std::string(text) + "Place").c_str());
            glUniform1i(location, unit);
            Samplers.push_back({ValueNumber(text), PlaceNumber(text), place, unit});
        } else if (!std::string_view(text).ends_with("Place")) {
            // Names that end in "Place" are left out of Values, as a sampler _Wood has already
            // looked up _WoodPlace above. Types other than these three count as four parts.
            const int parts = type == GL_FLOAT        ? 1
                              : type == GL_FLOAT_VEC2 ? 2
                              : type == GL_FLOAT_VEC3 ? 3
                                                      : 4;
            Values.push_back({ValueNumber(text), location, parts, Otherwise(source, text)});
        }
    }
}

}  // namespace engine
