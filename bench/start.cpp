// Measures how long the client takes from its start to its first drawn frame, as a ratio to a bare program that opens
// the same OpenGL context and clears it once. The aim is a ratio of at most 2. Build the client first.
//
// The game is as small as possible, a scene of one colour, because the files that a game loads don't belong to the
// measurement. The bare program is this one with the option --bare. It doesn't use the engine, so it doesn't load the
// engine's libraries. Both programs print a line when they have drawn.
#include "bench/Times.h"
#include "tests/platform/TemporaryFolder.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <cstdio>
#include <filesystem>
#include <string>

namespace {

constexpr int rounds = 31;

constexpr const char* leastGame = R"(
function init()
    local scene = cc.Scene:create()
    scene:addChild(cc.LayerColor:create {r = 255, g = 0, b = 0, a = 255})
    local director = cc.Director:getInstance()
    director:runWithScene(scene)
    scene:scheduleUpdateWithPriorityLua(function()   -- first called in the frame after the one that showed it
        io.write 'drawn\n'
        io.flush()
    end, 0)
end)";

bool clearOnce()
{
    const EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT,   //
        EGL_RED_SIZE, 8, EGL_ALPHA_SIZE, 8, EGL_DEPTH_SIZE, 24, EGL_STENCIL_SIZE, 8, EGL_NONE};
    const EGLint size[] = {EGL_WIDTH, 960, EGL_HEIGHT, 640, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    EGLConfig config;
    EGLint found = 0;
    if (!eglInitialize(display, nullptr, nullptr) || !eglChooseConfig(display, wanted, &config, 1, &found) || !found)
        return false;
    const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    if (!eglMakeCurrent(display, surface, surface, eglCreateContext(display, config, EGL_NO_CONTEXT, version)))
        return false;
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glFinish();
    return std::puts("drawn") >= 0 && std::fflush(stdout) == 0;
}

/// The time in milliseconds until the program prints its first line. Ends the benchmark if the program fails.
double timeOf(const std::string& command)
{
    const double start = milliseconds();
    std::FILE* output = popen(("exec " + command).c_str(), "r");
    const bool hasDrawn = output && std::fgetc(output) != EOF;
    const double time = milliseconds() - start;
    if (output && pclose(output) == 0 && hasDrawn) return time;
    std::fprintf(stderr, "%s did not run\n", command.c_str());
    std::exit(1);
}

}

int main(int argc, char* argv[])
{
    if (argc > 1 && std::string(argv[1]) == "--bare") return clearOnce() ? 0 : 1;

    const TemporaryFolder folder;
    folder.write("game/src/main.lua", leastGame);
    const auto self = std::filesystem::read_symlink("/proc/self/exe");
    const auto quoted = [](const std::string& path) { return "'" + path + "'"; };

    // With --fixed-step the client does not sleep between its frames.
    Times bare, client;
    for (int i = 0; i < rounds; ++i) {   // in turn, so that a busy machine slows down both
        bare.add(timeOf(quoted(self) + " --bare"));
        client.add(timeOf(quoted(self.parent_path() / "client") + " --offscreen --fixed-step --frames 2 --data " +
                          quoted(folder / "data") + " " + quoted(folder / "game")));
    }
    for (const auto& [name, share] : {std::pair{"fastest", 0.0}, {"median", 0.5}})
        std::printf("%-8s bare %6.1f ms, client %6.1f ms: %.2f times\n", name, bare.part(share), client.part(share),
            client.part(share) / bare.part(share));
}
