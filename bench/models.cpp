// Measures frames with 3000 small 3D meshes, as a ratio to a bare loop that draws as many with OpenGL.
#include "bench/Times.h"
#include "engine/3d/H3D.h"
#include "engine/3d/H3DEngine.h"
#include "engine/3d/Layer3D.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <functional>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, number = 3000, frames = 100, warmUp = 10;
constexpr float side = 4;

constexpr const char* shader = R"([[FX]]
context PLAIN { VertexShader = compile GLSL VS; PixelShader = compile GLSL FS; }
[[VS]]
uniform mat4 viewProjMat, worldMat;
attribute vec3 vertPos;
void main() { gl_Position = viewProjMat * worldMat * vec4(vertPos, 1); }
[[FS]]
void main() { gl_FragColor = vec4(1); }
)";

Vec2 placeOf(int i) { return {float(i * 37 % width), float(i * 61 % height)}; }

/// The baseline: the drawing that is necessary in any case.
class BareTriangles : public Node {
public:
    BareTriangles()
    {
        constexpr float corners[] = {0, 0, 0, side, 0, 0, 0, side, 0};
        glBindBuffer(GL_ARRAY_BUFFER, _buffer);
        glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STATIC_DRAW);
        glBindBuffer(GL_ARRAY_BUFFER, 0);
    }
    void draw(Renderer* renderer, const Mat4&, bool) override
    {
        renderer->addCommand(CustomCommand{.func = [this] {
            auto* program = GLProgramCache::getInstance()->getGLProgram(GLProgram::SHADER_3D_POSITION);
            program->use();
            GL::enableVertexAttribs(GL::VERTEX_ATTRIB_FLAG_POSITION);
            glBindBuffer(GL_ARRAY_BUFFER, _buffer);
            glVertexAttribPointer(GLProgram::VERTEX_ATTRIB_POSITION, 3, GL_FLOAT, GL_FALSE, 0, nullptr);
            for (int i = 0; i < number; ++i) {
                Mat4 transform;
                Mat4::createTranslation(placeOf(i).x, placeOf(i).y, 0, &transform);
                program->setUniformsForBuiltins(transform);
                glDrawArrays(GL_TRIANGLES, 0, 3);
            }
            glBindBuffer(GL_ARRAY_BUFFER, 0);
        }});
    }

private:
    GLBuffer _buffer;
};

template<class T> std::string bytesOf(std::initializer_list<T> values)
{
    return {reinterpret_cast<const char*>(values.begin()), values.size() * sizeof(T)};
}

int load(int type, const char* name, const std::string& file)
{
    const int resource = h3dAddResource(type, name, 0);
    h3dUnloadResource(resource);
    h3dLoadResource(resource, file.data(), int(file.size()));
    return resource;
}

class Bench {
public:
    Bench()
    {
        const std::string pipeline = "<Pipeline><CommandQueue><Stage><ClearTarget depthBuf='true'/><DrawGeometry "
                                     "context='PLAIN'/></Stage></CommandQueue></Pipeline>";
        load(9, h3dGetResName(H3DEngine::getInstance()->getPipeLineResource()), pipeline);
        load(6, "shader", shader);
        const int material = load(4, "material", "<Material><Shader source='shader'/></Material>");
        const int triangle = load(2, "triangle",
            "H3DG" + bytesOf<unsigned>({5, 0, 1, 3, 0, 12}) + bytesOf<float>({0, 0, 0, side, 0, 0, 0, side, 0}) +
                bytesOf<unsigned>({3, 0, 1, 2, 0}));
        _layer = Layer3D::create();
        for (int i = 0; i < number; ++i) {
            _models.push_back(h3dAddModelNode(_layer->get_camera(), "", triangle));
            h3dAddMeshNode(_models.back(), "", material, 0, 3, 0, 2);
        }
        std::puts("                            frame   x floor  99th %  allocations");
    }

    void run()
    {
        place(0);
        compare("in sight", [] {});
        compare("in motion", [this] { place(0); });
        place(5000);
        compare("out of sight", [] {});
    }

private:
    void place(float shift)
    {
        for (int i = 0; i < number; ++i)
            h3dSetNodeTransform(_models[i], placeOf(i).x + shift, placeOf(i).y, 0, 0, 0, 0, 1, 1, 1);
    }

    void compare(const char* name, const std::function<void()>& update)
    {
        Times floor, times;
        for (int frame = 0; frame < warmUp + frames; ++frame) {   // in turn, so that a busy machine slows down both
            if (frame == warmUp) floor = times = Times();
            measure(floor, _floor, [] {});
            measure(times, _layer, update);
        }
        std::printf("%-25s %5.2f ms %8.2f %7.2f %12.1f\n", name, times.part(0.5), times.part(0.5) / floor.part(0.5),
            times.part(0.99), times.getAllocations());
    }

    void measure(Times& times, Node* node, const std::function<void()>& update)
    {
        _stage.scene()->removeAllChildrenWithCleanup(false);
        _stage.scene()->addChild(node);
        times.measure([&] {
            update();
            _stage.step();
        });
    }

    test::Stage _stage{width, height};
    RefPtr<Node> _floor = RefPtr<Node>::adopt(new BareTriangles);
    RefPtr<Layer3D> _layer;
    std::vector<int> _models;
};

}

int main() { Bench().run(); }
