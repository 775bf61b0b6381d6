/*
 * Boils down what the given draw lists would show into one checksum. SumOf starts with the
 * graphics context and the target's sample count, then AddTo folds in each list: camera, frame
 * values, solid meshes, ordered transparent items and finally the shared corners. Materials are
 * read through Surface, so a changed global or shader default alters the sum just as a changed
 * material does.
 */
#include "engine/render/DrawList.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Shader.h"
#include "engine/render/Sum.h"
#include "engine/render/gl/Context.h"
#include "engine/render/gl/Frame.h"
#include "engine/render/gl/Painter.h"
#include "engine/render/gl/Surface.h"

namespace engine {

Sum Painter::SumOf(std::span<const DrawList> lists, const RenderTarget& target) {
    Sum sum;
    sum.Add(gl::Context());
    sum.Add(target.Samples());
    for (const DrawList& list : lists) AddTo(sum, list);
    return sum;
}

void Painter::AddTo(Sum& sum, const DrawList& list) {
    const CameraView& camera = list.Camera;
    sum.Add(camera.Pixels);
    sum.Add(camera.Clear);
    sum.Add(camera.Background);
    sum.Add(camera.Blurred);
    sum.Add(camera.GreyRamp.value_or(-1));
    sum.Add(FrameOf(list));
    // Must come before the first Surface below, because a Surface fetches its compiled program as
    // it is constructed. The keyword stays set after the call.
    Shader::SetKeyword("FOG", list.ShowsFog());
    const Material* material = nullptr;
    const auto addMesh = [&](const MeshDraw& draw) {
        // Neighbouring meshes with one material add its surface once: materials A, A, B, A add
        // three surfaces. The last material carries over from the solid meshes to the transparent
        // ones.
        if (draw.Material != material) Surface(*draw.Material).AddTo(sum);
        material = draw.Material;
        sum.Add(draw.Mesh->Version());
        sum.Add(draw.Part);
        sum.Add(draw.Place);
        sum.Add(draw.Tint);
        sum.Add(draw.Shadow);
    };
    for (const MeshDraw& draw : list._solid) addMesh(draw);
    for (const DrawList::Item& item : list._items) {
        sum.Add(item.Order);
        sum.Add(item.Depth);
        if (item.Mesh >= 0) {
            addMesh(list._transparent[static_cast<size_t>(item.Mesh)]);
        } else if (item.Batch >= 0) {
            const QuadDraw& draw = list._batches[static_cast<size_t>(item.Batch)];
            sum.Add(draw.Place);
            sum.Add(draw.Tint);
            sum.Add(draw.InFront);
            sum.Add(draw.Batch->Contents());
            for (size_t i = 0; i < draw.Batch->_used; ++i) {
                const QuadBatch::Run& run = draw.Batch->_runs[i];
                Surface(MaterialOf(run), PictureOf(run)).AddTo(sum);
            }
        } else {
            Surface(item.Surface ? *item.Surface : Surface::PlainPicture(), item.Picture).AddTo(sum);
            // The count is enough here, since the corners themselves are added in one go after the
            // loop.
            sum.Add(item.CornerCount);
        }
    }
    sum.Add(std::span<const QuadVertex>(list._corners));
}

}  // namespace engine
