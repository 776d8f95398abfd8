// Draws quads in the order in which they come, joined while texture, blending, shader and clip stay the same.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "engine/render/Carriers.h"
#include "engine/render/EdgeFades.h"

namespace engine {

class Image;
class Node;
class Texture;

// Factors are OpenGL's numbers.
struct Blend {
    int source = 1, destination = 771;
    friend bool operator==(const Blend&, const Blend&) = default;
};

struct Vertex {
    float x, y, u, v;
    Color4 color;
};

enum class Shader { Normal, Gray, AlphaTest };

// While it lives, the driver works on this thread. Whoever looks for slow frames of the game itself listens.
struct DriverScope {
    static inline void (*listener)(bool begins) = nullptr;
    DriverScope() {
        if (listener) listener(true);
    }
    ~DriverScope() {
        if (listener) listener(false);
    }
};

class Renderer {
public:
    static Renderer& shared();

    // A surface has come, or come back after a loss. Without one everything works but nothing is seen.
    void surfaceCreated();
    // 0 without a surface; changes when it was lost.
    int surface() const { return m_surface; }

    bool begin(Size window);
    void end();
    void flush();

    // Room for so many quads of four vertices: bottom left, bottom right, top left, top right, in the window.
    // Valid until the next call. Null without a texture, or for more than fit into one call.
    Vertex* quads(Texture* texture, Blend blend, Shader shader, int count) {
        size_t more = size_t(count) * 4;
        // Mostly the next picture is drawn as the one before.
        Look asked{texture, blend, shader};
        if ((asked != m_asked || !texture || m_used + more > maxVertices) && !prepare(asked, more))
            return nullptr;
        m_used += more;
        return &m_vertices[m_used - more];
    }

    // While set, everything is drawn with this pair. Answers the one before.
    const Blend* overrideBlend(const Blend* blend) {
        m_asked = {};
        return std::exchange(m_override, blend);
    }

    // Clips meet; in the window. Those without fades inside one with some fade as it does.
    void pushClip(const Rect& clip, const EdgeFades& fades = {});
    void popClip();

    // Shows the content only where the stencil's picture is, or isn't.
    void drawMasked(Node* stencil, const Transform& parent, float alphaThreshold, bool inverted,
                    const std::function<void()>& content);

    // What draw does goes into a texture's frame buffer.
    void drawInto(unsigned frameBuffer, Size size, const std::function<void()>& draw);

    Image* picture();  // the last frame, or null
    Texture* white();  // one pixel, for plain areas

    size_t quadCount() const { return m_quads; }

private:
    static constexpr size_t maxVertices = 4 * 1024;  // in one call; more would crowd the cache
    struct Look {
        Texture* texture = nullptr;
        Blend blend;
        Shader shader = Shader::Normal;
        friend bool operator==(const Look&, const Look&) = default;
    };
    struct Program {
        unsigned name = 0;
        int projection = -1, threshold = -1, fadeSlope = -1, fadeStart = -1;
    };
    struct Clip {
        Rect area, faded;
        EdgeFades fades;
    };
    bool prepare(const Look& asked, size_t vertices);
    void testAlpha(bool on, float threshold);
    // Where the shape is drawn and the stencil holds `from`, it goes one up or down.
    template <class Shape>
    void mark(int from, bool up, Shape shape);
    void makePrograms();
    void useTarget(unsigned frameBuffer, Size size);
    void applyClip();
    const Program& useProgram();

    int m_surface = 0;
    Size m_size;  // of the target
    unsigned m_frameBuffer = 0;
    std::unique_ptr<Vertex[]> m_vertices{new Vertex[maxVertices]};
    size_t m_used = 0;  // vertices that wait to be drawn,
    Look m_look;        // in this way,
    Look m_asked;       // which may be another than the caller asked for
    unsigned m_vertexBuffer = 0, m_indexBuffer = 0;
    Program m_programs[5];  // the last two are the first two with fading edges

    const Blend* m_override = nullptr;
    bool m_alphaTest = false;
    float m_threshold = 0;
    std::vector<Clip> m_clips;
    Ptr<Texture> m_white;
    int m_masks = 0;
    size_t m_quads = 0;
};

}  // namespace engine
