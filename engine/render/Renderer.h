// Draws quads in the order of the calls, and several at once while texture, blending, shader and clip stay
// the same.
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

struct Blend {
    enum Factor { Zero = 0, One = 1, SourceAlpha = 770, OneMinusSourceAlpha = 771 };  // OpenGL's numbers

    // How a picture is usually drawn. `premultiplied`: whether its colours are already multiplied by its
    // alpha.
    static constexpr Blend usual(bool premultiplied) {
        return {premultiplied ? One : SourceAlpha, OneMinusSourceAlpha};
    }

    int source = One, destination = OneMinusSourceAlpha;  // files may also ask for other numbers of OpenGL
    friend bool operator==(const Blend&, const Blend&) = default;
};

struct Vertex {
    float x, y;  // in the window
    float u, v;  // in the texture: 0 to 1, from its first row
    Color4 color;
};

enum class Shader { Normal, Gray, AlphaTest };  // `AlphaTest` is for masks: it leaves out faint pixels

// Exists while quads or new textures are passed to the graphics driver. Through `listener`, a search for slow
// frames of the game itself can subtract that time.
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

    // Called for each new surface or size, and at the start also if there is no surface: then everything works,
    // but nothing is shown.
    void surfaceCreated();
    // A number that changes when the surface was lost; 0 without a surface.
    int surface() const { return m_surface; }

    // Called before and after everything is drawn in a frame.
    void begin(Size window);
    void end();
    // Draws the quads that have been collected. Needed before a texture that they use changes.
    void flush();

    // Returns space for `count` quads of four vertices: bottom left, bottom right, top left, top right, in
    // the window. Valid until the next call. Null without a texture, or if `count` is too large.
    Vertex* quads(Texture* texture, Blend blend, Shader shader, int count) {
        size_t more = size_t(count) * 4;  // vertices
        // A picture is often drawn in the same way as the one before.
        Look asked{texture, blend, shader};
        if ((asked != m_asked || !texture || m_used + more > maxVertices) && !prepare(asked, more))
            return nullptr;
        m_used += more;
        return &m_vertices[m_used - more];
    }

    // Fills an area of the window.
    void fill(const Rect& area, Color4 color = {});

    // While this is set, everything is drawn with this blending. Returns the previous setting.
    const Blend* overrideBlend(const Blend* blend) {
        m_asked = {};
        return std::exchange(m_override, blend);
    }

    // Limits drawing to a rectangle in the window, and to the clips set before. Inside a clip with fades, a
    // clip without fades gets the fades of the clip around it.
    void pushClip(const Rect& clip, const EdgeFades& fades = {});
    void popClip();

    // Draws the content only where the stencil's picture is, or, if `inverted`, where it isn't.
    void drawMasked(Node* stencil, const Transform& parent, float alphaThreshold, bool inverted,
                    const std::function<void()>& content);

    // Draws into a texture's frame buffer instead of the window.
    void drawInto(unsigned frameBuffer, Size size, const std::function<void()>& draw);

    Image* picture();  // the last frame, or null

    size_t quadCount() const { return m_quads; }  // drawn since the last `begin`

private:
    static constexpr size_t maxVertices = 4 * 1024;  // vertices in one call; more would crowd the cache
    // Quads of the same look are drawn together.
    struct Look {
        Texture* texture = nullptr;
        Blend blend;
        Shader shader = Shader::Normal;
        friend bool operator==(const Look&, const Look&) = default;
    };
    struct Program {
        unsigned name = 0;  // OpenGL's number; the values below are the places of the shader's parameters
        int projection = -1, threshold = -1, fadeSlope = -1, fadeStart = -1;
    };
    struct Clip {
        // The fades begin at the edges of `faded`, which may be the area of a clip around this one.
        Rect area, faded;
        EdgeFades fades;
    };
    Texture* white();  // one pixel, for plain areas
    // Draws the collected quads if the next ones can't be added to them. False: `quads` returns null.
    bool prepare(const Look& asked, size_t vertices);
    // While this is on, everything is drawn with the shader `AlphaTest`.
    void testAlpha(bool on, float threshold);
    // Raises or lowers the stencil by one where the shape is drawn and the stencil is `from`.
    template <class Shape>
    void mark(int from, bool up, Shape shape);
    void makePrograms();
    void useTarget(unsigned frameBuffer, Size size);
    void applyClip();
    const Program& useProgram();

    int m_surface = 0;
    Size m_size;  // size of the window or texture that is drawn into
    unsigned m_frameBuffer = 0;
    std::unique_ptr<Vertex[]> m_vertices{new Vertex[maxVertices]};
    size_t m_used = 0;  // vertices that aren't drawn yet
    Look m_look;        // how these vertices will be drawn
    // What the last caller asked for; `m_look` may differ. Reset when a setting changes, so that `quads`
    // calls `prepare`.
    Look m_asked;
    unsigned m_vertexBuffer = 0, m_indexBuffer = 0;
    Program m_programs[5];  // the last two are the first two with fading edges

    const Blend* m_override = nullptr;
    bool m_alphaTest = false;
    float m_threshold = 0;
    std::vector<Clip> m_clips;
    Ptr<Texture> m_white;
    int m_masks = 0;  // how many masks limit what is drawn now
    size_t m_quads = 0;
};

}  // namespace engine
