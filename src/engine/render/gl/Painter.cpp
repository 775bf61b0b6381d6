/*
 * Turns lists of things to draw into calls of the graphics library. Paint draws one view into a
 * RenderTarget, then blurs or greys it if the camera asks; Show paints several views and brings
 * the result to the window. Within a view, Draw clears, fills the block of values that shaders
 * share, and then draws solid meshes, shadows and transparent things in that order. Prepare has to
 * run before the shared buffers are used, as it makes them again for a new context. The library
 * keeps its state between calls, so steps set what they need and put back what later ones count
 * on.
 */
#include "engine/render/gl/Painter.h"

#include "engine/core/RectTransform.h"
#include "engine/render/Bitmap.h"
#include "engine/render/DrawList.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Shader.h"
#include "engine/render/Sum.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/Context.h"
#include "engine/render/gl/Frame.h"
#include "engine/render/gl/Surface.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <glm/glm.hpp>
#include <glm/gtc/type_ptr.hpp>

namespace engine {
namespace {

// The graphics library takes places in a buffer as pointers.
const void* Place(size_t offset) {
    return reinterpret_cast<const void*>(offset);  // NOLINT(performance-no-int-to-ptr)
}

// Describes one member of Vertex to the bound vertex array, which also remembers the buffer bound
// to GL_ARRAY_BUFFER at this moment. So both have to be bound first. With `whole`, bytes from 0 to
// 255 arrive in the shader as 0 to 1.
template <class Vertex>
void Attribute(GLuint place, GLint parts, GLenum type, bool whole, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, parts, type, whole ? GL_TRUE : GL_FALSE, sizeof(Vertex), Place(offset));
}

// Uses the same places as meshes do for position, picture place and tint. Place 1, the normal of
// meshes, stays off, and place 4 is only for quads.
void QuadAttributes() {
    Attribute<QuadVertex>(0, 3, GL_FLOAT, false, offsetof(QuadVertex, Position));
    Attribute<QuadVertex>(2, 2, GL_FLOAT, false, offsetof(QuadVertex, Uv));
    Attribute<QuadVertex>(3, 4, GL_UNSIGNED_BYTE, true, offsetof(QuadVertex, Tint));
    Attribute<QuadVertex>(4, 2, GL_FLOAT, false, offsetof(QuadVertex, Local));
}

// The alpha of the color is dropped: the fourth part is always 1.
glm::vec4 Vector(Color color, float strength) {
    return {color.R * strength, color.G * strength, color.B * strength, 1};
}

// Sets a value of the program in use, so Use has to come first. A scale of (-1, 1, 1) has the
// determinant -1 and makes clockwise triangles the front; callers set GL_CCW again after their
// last mesh.
void PutAt(const Program& program, const glm::mat4& place) {
    // A mesh that is mirrored by its scale shows its triangles from the other side.
    glFrontFace(glm::determinant(glm::mat3(place)) < 0 ? GL_CW : GL_CCW);
    glUniformMatrix4fv(program.PlaceLocation, 1, GL_FALSE, glm::value_ptr(place));
}

// Materials of shadows, one for each point that stands for the sun. The points are spread evenly over its
// disc.
std::vector<Material> ShadowsOf(int points) {
    constexpr float SunSize = 0.1f, GoldenAngle = 2.39996f;
    std::vector<Material> shadows;
    for (int i = 0; i < points; ++i) {
        const auto number = static_cast<float>(i);
        const float share = 1 / static_cast<float>(points), turn = number * GoldenAngle;
        // The root gives each point the same area of the disc. Of 8 points the first lies at 0.1 *
        // sqrt(0.5 / 8) = 0.025 from the middle and the last at about 0.097. A single point lies
        // at about 0.071, not in the middle. The shares add up to 1.
        const glm::vec2 aside =
            glm::vec2(std::cos(turn), std::sin(turn)) * SunSize * std::sqrt((number + 0.5f) * share);
        shadows.emplace_back("shadow").Set("_Sun", glm::vec4(aside, share, 0));
    }
    return shadows;
}

}  // namespace

Painter& Painter::Instance() {
    static Painter painter;
    return painter;
}

void Painter::Prepare() {
    // After a change of context the old names mean nothing, so they are cleared, not deleted. With
    // _quads at 0, NeedQuads fills the new buffer of corners again.
    if (!gl::Renew(_context, _frame, _corners, _stream, _streamArray, _empty)) return;
    _quads = 0;
    _smallSize = {0, 0};
    glGenBuffers(1, &_frame);
    glGenBuffers(1, &_corners);
    glGenBuffers(1, &_stream);
    glGenVertexArrays(1, &_empty);
    glGenVertexArrays(1, &_streamArray);
    glBindVertexArray(_streamArray);
    // The vertex array remembers this buffer of corners, so drawing from the stream only has to
    // bind the array. The buffers may still be empty here.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _corners);
    glBindBuffer(GL_ARRAY_BUFFER, _stream);
    QuadAttributes();
    // Unbound, so that a later binding of another element buffer doesn't change this array.
    glBindVertexArray(0);
}

// ---- one view

gl::Frame Painter::FrameOf(const DrawList& list) {
    const CameraView& camera = list.Camera;
    const Atmosphere& air = list.Air;
    gl::Frame frame;
    frame.ViewProjection = camera.ViewProjection();
    frame.CameraPosition = glm::vec4(camera.Position(), camera.Orthographic ? 1 : 0);
    frame.CameraForward = glm::vec4(glm::normalize(camera.Forward()), 0);
    // The list holds the way the light travels, the shaders get the way back to the sun: (0, -1,
    // 0) becomes (0, 1, 0).
    frame.SunDirection = glm::vec4(-glm::normalize(air.SunDirection), 0);
    frame.SunColor = Vector(air.Sun, air.SunIntensity);
    // Light from above is cooler than what the ground throws back.
    const Color ambient = air.Ambient;
    frame.SkyColor = Vector({ambient.R * 0.94f, ambient.G, ambient.B * 1.08f, 1}, air.AmbientIntensity);
    frame.GroundColor =
        Vector({ambient.R * 0.62f, ambient.G * 0.52f, ambient.B * 0.46f, 1}, air.AmbientIntensity);
    frame.FogColor = Vector(air.FogColor, 1);
    // Near 20 and far 60 give 20 and 0.025: at a distance of 40, (40 - 20) * 0.025 is 0.5. The
    // least difference of 0.001 keeps an equal near and far from dividing by zero.
    frame.FogRange = {air.FogNear, 1 / std::max(air.FogFar - air.FogNear, 0.001f), 0, 0};
    frame.ShadowGround = {air.GroundHeight, air.ShadowStrength, 0, 0};
    // Shaders get 4 lights at most: those whose lit area begins nearest to a point 10 units in front of the
    // camera.
    std::vector<LightDraw> lights = list._lights;
    const glm::vec3 center = camera.Position() + glm::normalize(camera.Forward()) * 10.f;
    // A light 12 units away with range 10 counts as 2 and comes before one 5 units away with range
    // 1, which counts as 4. Equal lights keep the order of the list, so the choice among them
    // doesn't waver.
    std::stable_sort(lights.begin(), lights.end(), [&](const LightDraw& a, const LightDraw& b) {
        return glm::distance(a.Position, center) - a.Range < glm::distance(b.Position, center) - b.Range;
    });
    const size_t count = std::min<size_t>(lights.size(), gl::MostLights);
    frame.LightCount.x = static_cast<float>(count);
    for (size_t i = 0; i < count; ++i) {
        frame.LightPlace[i] = glm::vec4(lights[i].Position, 1 / std::max(lights[i].Range, 0.001f));
        frame.LightColor[i] = Vector(lights[i].Tint, lights[i].Intensity);
    }
    return frame;
}

// Runs before the meshes and quads of a view, because their shaders read this block. Frame has
// only members of mat4 and vec4, which lie in the block without gaps, so it can be copied as a
// whole.
void Painter::SetFrame(const DrawList& list) {
    const gl::Frame frame = FrameOf(list);
    Shader::SetKeyword("FOG", list.ShowsFog());
    glBindBuffer(GL_UNIFORM_BUFFER, _frame);
    glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, gl::FrameBinding, _frame);
}

void Painter::Clear(const CameraView& camera) {
    // glClear obeys the scissor and both masks, and earlier drawing may have left them narrowed.
    // They are opened even if nothing is cleared, since the view draws with them.
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE);
    glStencilMask(0xff);
    if (camera.Clear == ClearMode::Nothing) return;
    const Color c = camera.Background;
    // Color is stored multiplied by alpha, as the blending in UseTransparent expects: (1, 0.5, 0)
    // with alpha 0.5 becomes (0.5, 0.25, 0, 0.5).
    glClearColor(c.R * c.A, c.G * c.A, c.B * c.A, c.A);
    glClearDepthf(1);
    glClearStencil(0);
    // A mode other than Color and Nothing keeps the colors below but starts with fresh depth, so
    // the view lies on top of the earlier ones.
    const GLbitfield color = camera.Clear == ClearMode::Color ? GL_COLOR_BUFFER_BIT : 0;
    glClear(color | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Painter::Paint(const DrawList& list, RenderTarget& target) {
    if (gl::Context() == 0) return;
    Prepare();
    const ClearMode clear = list.Camera.Clear;
    // A view that shows only quads is drawn without smooth edges. But if it clears nothing, and the view
    // before it had smooth edges, it goes on in the same buffer.
    const bool smooth = !list.IsFlat() || (clear == ClearMode::Nothing && target.IsSmooth());
    // If Begin returns true, the picture so far is copied into the buffer, so that a view that
    // keeps the colors draws over it.
    if (target.Begin(smooth, clear != ClearMode::Color)) {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        Cover("copy", target.Picture()->Native(), {});
    }
    Draw(list, target.Size());
    // Both effects work on the finished picture, with everything that earlier views have left in
    // it. Grey comes last and so also takes in the blurred picture.
    if (list.Camera.Blurred) Blur(target);
    if (list.Camera.GreyRamp) Grey(target, *list.Camera.GreyRamp);
}

// The order matters: solid meshes write the depth that shadows and transparent things are tested
// against, and blending needs the colors behind to be there already. Needs a bound framebuffer
// with its viewport set, since Show also calls this for the window.
void Painter::Draw(const DrawList& list, glm::ivec2 pixels) {
    Clear(list.Camera);
    SetFrame(list);
    glFrontFace(GL_CCW);
    glCullFace(GL_BACK);
    DrawSolid(list);
    DrawShadows(list);
    DrawTransparent(list, pixels);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
    glBindVertexArray(0);
}

// ---- materials

const Program& Painter::Use(const Material& material, const Texture* picture) {
    // Puts a material to work: its program, values and pictures, and whether back faces are
    // hidden. `picture` may be null, as it is for meshes. The caller still sets place and tint,
    // which belong to the single drawing.
    const Surface surface(material, picture);
    const Program& program = surface.Program();
    glUseProgram(program.Native);
    for (const Program::Value& value : program.Values) {
        const glm::vec4& given = surface.Value(value);
        switch (value.Parts) {
            case 1:
                glUniform1f(value.Location, given.x);
                break;
            case 2:
                glUniform2f(value.Location, given.x, given.y);
                break;
            case 3:
                glUniform3f(value.Location, given.x, given.y, given.z);
                break;
            default:
                glUniform4f(value.Location, given.x, given.y, given.z, given.w);
                break;
        }
    }
    for (const Program::Sampler& sampler : program.Samplers) {
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(sampler.Unit));
        // Native may first hand changed pixels over. It runs before glBindTexture, so the right
        // texture is bound to the unit in the end.
        glBindTexture(GL_TEXTURE_2D, surface.Picture(sampler).Native());
        if (sampler.PlaceLocation < 0) continue;
        glUniform4fv(sampler.PlaceLocation, 1, glm::value_ptr(surface.Place(sampler)));
    }
    // Blur and Grey bind textures without choosing a unit, and count on unit 0.
    glActiveTexture(GL_TEXTURE0);
    if (program.CullsBack)
        glEnable(GL_CULL_FACE);
    else
        glDisable(GL_CULL_FACE);
    return program;
}

// Call it after Use, whose program says whether depth is tested. Colors come multiplied by alpha,
// so the result is source + behind * (1 - alpha): 0.5 with alpha 0.5 over 1 gives 1. Depth is not
// written, so transparent things don't hide each other and have to come in the right order.
void Painter::UseTransparent(const Program& program, bool testsDepth) {
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    if (testsDepth && program.TestsDepth)
        glEnable(GL_DEPTH_TEST);
    else
        glDisable(GL_DEPTH_TEST);
}

// ---- meshes

void Painter::Bind(const Mesh& mesh) {
    auto& [array, vertices, corners] = mesh._native;
    // Fresh buffers are empty: 0 marks them as not handed over, which works as long as no mesh has
    // the version 0.
    if (gl::Renew(mesh._context, array, vertices, corners)) {
        glGenVertexArrays(1, &array);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &corners);
        mesh._handedOver = 0;
    }
    glBindVertexArray(array);
    // Compares the version handed over last with the present one and stores the present one in the
    // same step. Unchanged meshes only need their array, which also remembers the corners and
    // attributes.
    if (std::exchange(mesh._handedOver, mesh._version) == mesh._version) return;
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Vertices.size() * sizeof(MeshVertex)),
                 mesh.Vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corners);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Corners.size() * sizeof(uint32_t)),
                 mesh.Corners.data(), GL_STATIC_DRAW);
    Attribute<MeshVertex>(0, 3, GL_FLOAT, false, offsetof(MeshVertex, Position));
    Attribute<MeshVertex>(1, 3, GL_FLOAT, false, offsetof(MeshVertex, Normal));
    Attribute<MeshVertex>(2, 2, GL_FLOAT, false, offsetof(MeshVertex, Uv));
    Attribute<MeshVertex>(3, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, Tint));
}

void Painter::DrawMesh(const MeshDraw& draw) {
    const Mesh& mesh = *draw.Mesh;
    // A part that the mesh doesn't have draws nothing.
    if (draw.Part < 0 || draw.Part >= static_cast<int>(mesh.Parts.size())) return;
    Bind(mesh);
    const Mesh::Part& part = mesh.Parts[static_cast<size_t>(draw.Part)];
    // The offset is in bytes: a part that begins at corner 30 begins at byte 120.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(part.Count), GL_UNSIGNED_INT,
                   Place(part.First * sizeof(uint32_t)));
}

void Painter::DrawSolid(const DrawList& list) {
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
    // Equal depth passes, so a surface drawn again in the same place covers the first one.
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    const Program* program = nullptr;
    const Material* material = nullptr;
    for (const MeshDraw& draw : list._solid) {
        // Neighbours with the same material share one Use. The first draw always calls it, as long
        // as its material isn't null; `program` has no value before.
        if (draw.Material != material) program = &Use(*draw.Material, nullptr);
        material = draw.Material;
        PutAt(*program, draw.Place);
        glUniform4fv(program->TintLocation, 1, glm::value_ptr(draw.Tint.Vector()));
        DrawMesh(draw);
    }
    // PutAt may have left GL_CW behind after a mirrored mesh.
    glFrontFace(GL_CCW);
}

// Figures are drawn once more, flat on the ground along the light; the stencil keeps overlapping parts from
// being darker. Each point of the sun has its own bit in the stencil.
void Painter::DrawShadows(const DrawList& list) {
    const bool any = std::ranges::any_of(list._solid, [](const MeshDraw& draw) { return draw.Shadow; });
    if (list.Air.ShadowStrength <= 0 || !any) return;
    // Made at the first shadow and kept from then on. The keyword chooses between one hard shadow
    // and eight fainter ones that overlap into a soft edge.
    static const std::vector<Material> hard = ShadowsOf(1), soft = ShadowsOf(8);
    const std::vector<Material>& shadows = Shader::Keyword("FANCY_STUFF_ON") ? soft : hard;
    glEnable(GL_STENCIL_TEST);
    // The bit turns over only where the stencil and depth tests both pass. The first triangle on a
    // pixel finds 0 and leaves 1, and the next one fails. This needs a stencil that begins at 0.
    glStencilOp(GL_KEEP, GL_KEEP, GL_INVERT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Pulls the shadows a little towards the camera, so that they win against ground at the same
    // depth.
    glPolygonOffset(-1, -2);
    for (size_t point = 0; point < shadows.size(); ++point) {
        const Program& program = Use(shadows[point], nullptr);
        UseTransparent(program, true);
        // Point 3 tests and writes only the bit 1 << 3 = 8. An 8-bit stencil has room for 8
        // points, so the soft list can't grow beyond that.
        glStencilFunc(GL_EQUAL, 0, 1U << point);
        glStencilMask(1U << point);
        for (const MeshDraw& draw : list._solid) {
            if (!draw.Shadow) continue;
            PutAt(program, draw.Place);
            DrawMesh(draw);
        }
    }
    glFrontFace(GL_CCW);
    // glClear obeys this mask too: left narrow, it would keep old bits in the stencil.
    glStencilMask(0xff);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

// ---- quads

void Painter::NeedQuads(size_t quads) {
    // Grows in steps, so that a slowly rising number doesn't fill the buffer each time: 100 quads
    // make room for 1024, and 1025 then for 3072. The name of the buffer stays, so arrays that
    // remember it see the longer content.
    if (quads <= _quads) return;
    _quads = std::max(quads, _quads * 2 + 1024);
    std::vector<uint32_t> corners;
    corners.reserve(_quads * 6);
    // Each quad has 4 vertices and 6 corners, as two triangles that share the diagonal: the second
    // quad gets 4, 6, 5 and 4, 7, 6.
    for (uint32_t first = 0; first < _quads * 4; first += 4)
        corners.insert(corners.end(), {first, first + 2, first + 1, first, first + 3, first + 2});
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _corners);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(uint32_t)),
                 corners.data(), GL_STATIC_DRAW);
}

// `first` counts quads: 10 begins at byte 10 * 6 * 4 = 240. The bound vertex array has to hold
// _corners, and NeedQuads must have made room for the highest quad.
void Painter::DrawCorners(int quads, size_t first) const {
    glDrawElements(GL_TRIANGLES, quads * 6, GL_UNSIGNED_INT, Place(first * 6 * sizeof(uint32_t)));
}

void Painter::DrawBatch(const DrawList& list, const QuadDraw& draw, glm::ivec2 pixels) {
    const QuadBatch& batch = *draw.Batch;
    auto& [array, vertices] = batch._native;
    const bool renewed = gl::Renew(batch._context, array, vertices);
    if (renewed) {
        glGenVertexArrays(1, &array);
        glGenBuffers(1, &vertices);
    }
    glBindVertexArray(array);
    // An unchanged batch keeps its vertices on the graphics card and is only drawn again.
    if (renewed || batch._handedOver != batch.Contents()) {
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _corners);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        if (renewed) QuadAttributes();
        // Takes new memory for the whole batch, then fills it run by run without gaps. So a run
        // begins after the quads of all runs before it, which is what `first` counts below.
        const size_t size = static_cast<size_t>(batch._quads) * 4 * sizeof(QuadVertex);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), nullptr, GL_DYNAMIC_DRAW);
        size_t at = 0;
        for (size_t i = 0; i < batch._used; ++i) {
            const auto& corners = batch._runs[i].Corners;
            const size_t part = corners.size() * sizeof(QuadVertex);
            glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(at), static_cast<GLsizeiptr>(part),
                            corners.data());
            at += part;
        }
        batch._handedOver = batch.Contents();
    }
    const glm::mat4 toClip = list.Camera.ViewProjection() * draw.Place;
    size_t first = 0;
    for (size_t i = 0; i < batch._used; ++i) {
        const QuadBatch::Run& run = batch._runs[i];
        const int quads = static_cast<int>(run.Corners.size() / 4);
        // Counts the run before it can be skipped, or the runs after an empty clip would draw the
        // wrong quads.
        const size_t start = first;
        first += static_cast<size_t>(quads);
        if (run.Style.Clip) {
            // The smallest upright frame of pixels around the clip rectangle.
            const Rect& clip = *run.Style.Clip;
            glm::vec2 min(1e9f), max(-1e9f);
            for (const glm::vec2& corner :
                 {clip.Min, clip.Max(), {clip.Min.x, clip.Max().y}, {clip.Max().x, clip.Min.y}}) {
                const glm::vec4 place = toClip * glm::vec4(corner, 0, 1);
                // From -1 to 1 into pixels: -0.5 is a quarter of the way, so 320 of 1280. All four
                // corners are needed, because the batch may be turned.
                const glm::vec2 pixel = (glm::vec2(place) / place.w * 0.5f + 0.5f) * glm::vec2(pixels);
                min = glm::min(min, pixel);
                max = glm::max(max, pixel);
            }
            const glm::ivec2 from = glm::clamp(glm::ivec2(glm::round(min)), glm::ivec2(0), pixels);
            const glm::ivec2 to = glm::clamp(glm::ivec2(glm::round(max)), glm::ivec2(0), pixels);
            // Nothing of the clip rectangle lies on the target.
            if (from.x >= to.x || from.y >= to.y) continue;
            glEnable(GL_SCISSOR_TEST);
            glScissor(from.x, from.y, to.x - from.x, to.y - from.y);
        }
        const Program& program = Use(MaterialOf(run), PictureOf(run));
        // Views of the screen, and batches that ask to be in front, ignore the depth of the scene.
        UseTransparent(program, !list.Camera.IsScreen && !draw.InFront);
        glUniformMatrix4fv(program.PlaceLocation, 1, GL_FALSE, glm::value_ptr(draw.Place));
        glUniform4fv(program.TintLocation, 1, glm::value_ptr(draw.Tint.Vector()));
        DrawCorners(quads, start);
        // The next run may have no clip of its own.
        if (run.Style.Clip) glDisable(GL_SCISSOR_TEST);
    }
}

void Painter::DrawTransparent(const DrawList& list, glm::ivec2 pixels) {
    if (list._items.empty()) return;
    std::vector<DrawList::Item> items = list._items;
    // Lower orders come first, and within an order the farther things, so that nearer ones blend
    // over them. Depths 5 and 9 in order 0 and 20 in order 1 are drawn as 9, 5, 20. The number
    // settles ties, so that equal things don't flicker.
    std::sort(items.begin(), items.end(), [](const DrawList::Item& a, const DrawList::Item& b) {
        if (a.Order != b.Order) return a.Order < b.Order;
        if (a.Depth != b.Depth) return a.Depth > b.Depth;
        return a.Number < b.Number;
    });
    // Collects the quads of sprites, lines and particles in drawing order: neighbours with the same picture
    // and material are drawn by one call.
    std::vector<QuadVertex> corners;
    corners.reserve(list._corners.size());
    // One buffer of corners serves the stream and all batches, so it has to fit the largest of
    // them.
    size_t most = list._corners.size() / 4;
    for (const DrawList::Item& item : items) {
        // Batches and meshes have no corners in the stream; for them the index is negative.
        if (item.FirstCorner < 0) continue;
        const auto first = list._corners.begin() + item.FirstCorner;
        corners.insert(corners.end(), first, first + item.CornerCount);
    }
    for (const QuadDraw& batch : list._batches)
        most = std::max(most, static_cast<size_t>(batch.Batch->QuadCount()));
    // NeedQuads binds an element buffer, which would otherwise replace the corners of the mesh
    // whose array is still bound.
    glBindVertexArray(0);
    NeedQuads(most);
    if (!corners.empty()) {
        glBindBuffer(GL_ARRAY_BUFFER, _stream);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(QuadVertex)),
                     corners.data(), GL_STREAM_DRAW);
    }
    // Quads in the stream need no place of their own: they are drawn with the identity.
    const glm::mat4 here(1);
    // How many quads of the stream are drawn. It matches the buffer because the corners were
    // collected in this same order.
    size_t drawn = 0;
    for (size_t i = 0; i < items.size(); ++i) {
        const DrawList::Item& item = items[i];
        if (item.Batch >= 0) {
            DrawBatch(list, list._batches[static_cast<size_t>(item.Batch)], pixels);
        } else if (item.Mesh >= 0) {
            const MeshDraw& mesh = list._transparent[static_cast<size_t>(item.Mesh)];
            const Program& program = Use(*mesh.Material, nullptr);
            UseTransparent(program, true);
            glUniformMatrix4fv(program.PlaceLocation, 1, GL_FALSE, glm::value_ptr(mesh.Place));
            glUniform4fv(program.TintLocation, 1, glm::value_ptr(mesh.Tint.Vector()));
            DrawMesh(mesh);
        } else {
            int quads = item.CornerCount / 4;
            // Only direct neighbours are joined, since a batch, a mesh or another picture between
            // them has to be drawn in its turn. Single quads with the pictures A A B A take three
            // calls, which begin at quads 0, 2 and 3.
            while (i + 1 < items.size() && items[i + 1].FirstCorner >= 0 &&
                   items[i + 1].Picture == item.Picture && items[i + 1].Surface == item.Surface)
                quads += items[++i].CornerCount / 4;
            const Program& program =
                Use(item.Surface ? *item.Surface : Surface::PlainPicture(), item.Picture);
            UseTransparent(program, !list.Camera.IsScreen);
            glUniformMatrix4fv(program.PlaceLocation, 1, GL_FALSE, glm::value_ptr(here));
            glUniform4f(program.TintLocation, 1, 1, 1, 1);
            // Bound for each group, because a batch or mesh before it has bound its own array.
            glBindVertexArray(_streamArray);
            DrawCorners(quads, drawn);
            drawn += static_cast<size_t>(quads);
        }
    }
}

const Material& Painter::MaterialOf(const QuadBatch::Run& run) {
    return run.Style.Material ? *run.Style.Material : Surface::PlainPicture();
}

const Texture* Painter::PictureOf(const QuadBatch::Run& run) {
    return run.Style.Texture ? run.Style.Texture.get() : &Surface::White();
}

// ---- whole pictures

void Painter::Cover(const char* shader, uint32_t picture, glm::vec4 values) {
    // Fills the bound framebuffer with one triangle. No vertices are handed over, so the shader
    // has to place the three corners itself. The caller sets framebuffer and viewport, and
    // `picture` must not be the one drawn into. `values` goes to the first value of the shader, if
    // it has one.
    const Program& program = *Shader::Load(shader)->Compiled();
    glUseProgram(program.Native);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture);
    if (!program.Values.empty()) glUniform4fv(program.Values[0].Location, 1, glm::value_ptr(values));
    glDisable(GL_BLEND);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(GL_FALSE);
    glBindVertexArray(_empty);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glBindVertexArray(0);
}

void Painter::Blur(RenderTarget& target) {
    // Ends the drawing into the target before its picture is read.
    target.End();
    // At a quarter of each side, 1280 x 720 becomes 320 x 180: a sixteenth of the pixels, and a
    // small step reaches four times as far. The two small pictures are kept until another size is
    // needed.
    const glm::ivec2 size = glm::max(target.Size() / 4, glm::ivec2(1));
    if (size != _smallSize) {
        if (_small[0] != 0) {
            glDeleteFramebuffers(2, _small);
            glDeleteTextures(2, _smallPictures);
        }
        glGenFramebuffers(2, _small);
        glGenTextures(2, _smallPictures);
        for (int i = 0; i < 2; ++i) {
            glBindTexture(GL_TEXTURE_2D, _smallPictures[i]);
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.x, size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
            // The usual filter for shrinking expects mipmaps, and without them the texture would
            // read as black. Clamping keeps the blur at one edge from taking in the opposite one.
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
            glBindFramebuffer(GL_FRAMEBUFFER, _small[i]);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _smallPictures[i], 0);
        }
        _smallSize = size;
    }
    const glm::vec2 step = 1.f / glm::vec2(size);
    glViewport(0, 0, size.x, size.y);
    glBindFramebuffer(GL_FRAMEBUFFER, _small[0]);
    Cover("copy", target.Picture()->Native(), {});
    // Each round blurs sideways from the first picture into the second, then upwards back into the
    // first. So the result lies in the first, and no picture is read while it is written.
    for (int round = 0; round < 2; ++round) {
        glBindFramebuffer(GL_FRAMEBUFFER, _small[1]);
        Cover("blur", _smallPictures[0], {step.x, 0, 0, 0});
        glBindFramebuffer(GL_FRAMEBUFFER, _small[0]);
        Cover("blur", _smallPictures[1], {0, step.y, 0, 0});
    }
    // The copy covers every pixel, so nothing of the old content has to be kept.
    target.Begin(false, false);
    Cover("copy", _smallPictures[0], {});
}

void Painter::Grey(RenderTarget& target, float ramp) {
    target.End();
    // The picture can't be read and written at once: reads a copy.
    uint32_t copy = 0;
    glGenTextures(1, &copy);
    glBindTexture(GL_TEXTURE_2D, copy);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    // glCopyTexImage2D reads from the bound framebuffer and fails on one with several samples, so
    // the target begins again without smooth edges before the copy.
    target.Begin(false, false);
    glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 0, 0, target.Size().x, target.Size().y, 0);
    Cover("grey", copy, {ramp, 0, 0, 0});
    glDeleteTextures(1, &copy);
}

// Paints the views in turn into `target`, then copies it to `place` in the window. `lists` must
// not be empty, because its last view is looked at first.
void Painter::Show(std::span<const DrawList> lists, RenderTarget& target, const Rect& place) {
    if (gl::Context() == 0) return;
    // If the picture fills the window, draws the widgets on top straight into the window: this saves a copy.
    const DrawList& last = lists.back();
    // With three views, the last flat and the window as large as the target, two go through the
    // target and the third straight into the window. A single flat view then needs no copy at all.
    const bool atOnce = last.IsFlat() && place == Rect{{0, 0}, target.Size()};
    const auto before = lists.first(lists.size() - (atOnce ? 1 : 0));
    for (const DrawList& list : before) Paint(list, target);
    // Paint has not run if the only view goes straight into the window.
    Prepare();
    target.End();
    // No view painted into the target needed smooth edges; this also holds if there was none.
    if (std::all_of(before.begin(), before.end(), [](const DrawList& list) { return list.IsFlat(); }))
        target.ForgetSmooth();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glClearColor(0, 0, 0, 1);
    // Clears the whole window, as the viewport doesn't limit glClear: the bars around `place` stay
    // black.
    glClear(GL_COLOR_BUFFER_BIT);
    glViewport(int(place.Min.x), int(place.Min.y), int(std::lround(place.Size.x)),
               int(std::lround(place.Size.y)));
    if (!before.empty()) Cover("copy", target.Picture()->Native(), {});
    if (atOnce) Draw(last, target.Size());
}

}  // namespace engine
