// Nodes write vertices into the space that `quads` returns. `prepare` ends a batch when the next quads look
// different, and `flush` draws it.
#include "engine/render/Renderer.h"

#include <GLES2/gl2.h>

#include "engine/base/Log.h"
#include "engine/render/Image.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Texture.h"
#include "engine/render/Viewport.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

// For each edge, `fadeSlope` and `fadeStart` turn a position into its distance from the edge; at 1 the fade
// ends.
const char* const fading = "#define FADING\n";

const char* vertexSource = R"(
#ifdef FADING
uniform vec4 fadeSlope, fadeStart;
varying mediump vec4 inside;
#endif
uniform mat4 projection;
attribute vec2 position;
attribute vec2 place;
attribute vec4 color;
varying mediump vec2 at;
varying lowp vec4 tint;
void main() {
    gl_Position = projection * vec4(position, 0.0, 1.0);
    at = place;
    tint = color;
#ifdef FADING
    inside = position.xxyy * fadeSlope + fadeStart;
#endif
})";

const char* fragmentStart = R"(
precision mediump float;
#ifdef FADING
varying mediump vec4 inside;
float seen() {
    vec4 part = clamp(inside, 0.0, 1.0);
    float near = part.x * part.y * part.z * part.w;
    return near * near * (3.0 - 2.0 * near);
}
#else
#define seen() 1.0
#endif
)";

// The fragment shaders, in the order of `Shader`.
constexpr const char* fragmentSources[] = {
    R"(
uniform sampler2D picture;
varying mediump vec2 at;
varying lowp vec4 tint;
void main() { gl_FragColor = texture2D(picture, at) * tint * seen(); })",
    R"(
uniform sampler2D picture;
varying mediump vec2 at;
varying lowp vec4 tint;
void main() {
    vec4 c = texture2D(picture, at) * tint * seen();
    gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.1, 0.6, 0.3))), c.a);
})",
    R"(
uniform sampler2D picture;
uniform float threshold;
varying mediump vec2 at;
varying lowp vec4 tint;
void main() {
    vec4 c = texture2D(picture, at) * tint;
    if (c.a <= threshold) discard;
    gl_FragColor = c;
})"};

constexpr int FirstFading = std::size(fragmentSources);
static_assert(FirstFading == int(Shader::AlphaTest) + 1);

// The attributes of a vertex, by their numbers in all shaders.
enum Attribute : unsigned { PositionAttribute, PlaceAttribute, ColorAttribute, Attributes };

unsigned compile(GLenum kind, std::initializer_list<const char*> parts) {
    unsigned shader = glCreateShader(kind);
    glShaderSource(shader, GLsizei(parts.size()), parts.begin(), nullptr);
    glCompileShader(shader);
    GLint ready = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &ready);
    if (!ready) {
        char text[512] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        log("shader: %s", text);
    }
    return shader;
}

// An area in whole pixels of the target. On the surface the game may be scaled, in a texture it isn't.
struct Pixels {
    int x, y, width, height;
    Pixels(Rect area, unsigned frameBuffer) {
        if (!frameBuffer) area = viewport.toSurface(area);
        x = int(std::floor(area.minX()));
        y = int(std::floor(area.minY()));
        width = std::max(0, int(std::ceil(area.maxX())) - x);
        height = std::max(0, int(std::ceil(area.maxY())) - y);
    }
};

// Limits drawing to where the stencil has this value.
void drawWhereStencilIs(int value) {
    constexpr unsigned allBits = 0xff;
    glStencilFunc(GL_EQUAL, value, allBits);
}

}  // namespace

Renderer& Renderer::shared() {
    static auto* renderer = new Renderer;  // textures may be released at exit
    return *renderer;
}

void Renderer::makePrograms() {
    // Each shader except `AlphaTest` has a second program, with fading edges.
    static_assert(sizeof m_programs / sizeof(Program) == 2 * FirstFading - 1);
    for (int i = 0; i < int(std::size(m_programs)); ++i) {
        const char* define = i < FirstFading ? "" : fading;
        unsigned vertex = compile(GL_VERTEX_SHADER, {define, vertexSource});
        unsigned fragment =
            compile(GL_FRAGMENT_SHADER, {define, fragmentStart, fragmentSources[i % FirstFading]});
        unsigned program = glCreateProgram();
        glAttachShader(program, vertex);
        glAttachShader(program, fragment);
        glBindAttribLocation(program, PositionAttribute, "position");
        glBindAttribLocation(program, PlaceAttribute, "place");
        glBindAttribLocation(program, ColorAttribute, "color");
        glLinkProgram(program);
        glDeleteShader(vertex);
        glDeleteShader(fragment);
        const auto placeOf = [program](const char* name) { return glGetUniformLocation(program, name); };
        m_programs[i] = {.name = program,
                         .projection = placeOf("projection"),
                         .threshold = placeOf("threshold"),
                         .fadeSlope = placeOf("fadeSlope"),
                         .fadeStart = placeOf("fadeStart")};
    }
}

void Renderer::surfaceCreated() {
    static int surfaces = 0;
    const bool shows = glGetString(GL_VERSION);
    if (shows && m_surface && glIsBuffer(m_indexBuffer)) return;  // nothing was lost
    m_surface = shows ? ++surfaces : 0;
    if (!m_surface) return;
    makePrograms();

    std::vector<uint16_t> indices;  // each quad is two triangles
    for (size_t first = 0; first < maxVertices; first += 4)
        for (size_t i : {0, 1, 2, 2, 1, 3}) indices.push_back(uint16_t(first + i));
    glGenBuffers(1, &m_vertexBuffer);
    glGenBuffers(1, &m_indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
}

void Renderer::begin(Size window) {
    m_quads = 0;
    m_clips.clear();
    m_masks = 0;
    m_size = window;
    if (!m_surface) return;
    useTarget(0, window);
    glClearColor(0, 0, 0, 1);
    glClearStencil(0);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Renderer::end() { flush(); }

void Renderer::useTarget(unsigned frameBuffer, Size size) {
    m_frameBuffer = frameBuffer;
    m_size = size;
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    const Pixels seen({{}, size}, frameBuffer);
    glViewport(seen.x, seen.y, seen.width, seen.height);
    // Leads from positions in the target to OpenGL's, which are from -1 to 1.
    const float projection[16] = {
        2 / size.width, 0, 0, 0, 0, 2 / size.height, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1};
    for (const Program& program : m_programs) {
        glUseProgram(program.name);
        glUniformMatrix4fv(program.projection, 1, GL_FALSE, projection);
    }
}

bool Renderer::prepare(const Look& asked, size_t vertices) {
    if (!asked.texture || vertices > maxVertices) return false;
    Look look = asked;
    if (m_override) look.blend = *m_override;
    if (m_alphaTest) look.shader = Shader::AlphaTest;
    if (look != m_look || m_used + vertices > maxVertices) flush();
    m_look = look;
    m_asked = asked;
    return true;
}

const Renderer::Program& Renderer::useProgram() {
    const bool fades = !m_clips.empty() && m_clips.back().fades && m_look.shader != Shader::AlphaTest;
    const Program& program = m_programs[int(m_look.shader) + (fades ? FirstFading : 0)];
    glUseProgram(program.name);
    if (!fades) return program;
    const Rect& from = m_clips.back().faded;
    const EdgeFades& lengths = m_clips.back().fades;
    enum { Left, Right, Bottom, Top, Edges };  // in the order of the shader's `position.xxyy`
    float slope[Edges] = {}, start[Edges] = {1, 1, 1, 1};
    const auto set = [&](int edge, float length, float at, float direction) {
        if (length <= 0) return;
        slope[edge] = direction / length;
        start[edge] = -at * slope[edge];
    };
    set(Left, lengths.left, from.minX(), 1);
    set(Right, lengths.right, from.maxX(), -1);
    set(Bottom, lengths.bottom, from.minY(), 1);
    set(Top, lengths.top, from.maxY(), -1);
    glUniform4fv(program.fadeSlope, 1, slope);
    glUniform4fv(program.fadeStart, 1, start);
    return program;
}

void Renderer::flush() {
    if (!m_used) return;
    m_quads += m_used / 4;
    if (m_surface && m_look.texture->name()) {
        const DriverScope turn;
        const Program& program = useProgram();
        if (m_look.shader == Shader::AlphaTest) glUniform1f(program.threshold, m_threshold);
        glBindTexture(GL_TEXTURE_2D, m_look.texture->name());
        glBlendFunc(m_look.blend.source, m_look.blend.destination);
        glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_used * sizeof(Vertex)), m_vertices.get(), GL_STREAM_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
        auto offset = [](size_t bytes) { return reinterpret_cast<const void*>(bytes); };
        glVertexAttribPointer(PositionAttribute, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                              offset(offsetof(Vertex, x)));
        glVertexAttribPointer(PlaceAttribute, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                              offset(offsetof(Vertex, u)));
        glVertexAttribPointer(ColorAttribute, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex),
                              offset(offsetof(Vertex, color)));
        for (unsigned i = 0; i < Attributes; ++i) glEnableVertexAttribArray(i);
        const size_t indices = m_used / 4 * 6;  // see `surfaceCreated`
        glDrawElements(GL_TRIANGLES, GLsizei(indices), GL_UNSIGNED_SHORT, nullptr);
    }
    m_used = 0;
}

// --- Clips and masks

void Renderer::applyClip() {
    if (!m_surface) return;
    if (m_clips.empty()) return glDisable(GL_SCISSOR_TEST);
    const Pixels clip(m_clips.back().area, m_frameBuffer);
    glEnable(GL_SCISSOR_TEST);
    glScissor(clip.x, clip.y, clip.width, clip.height);
}

void Renderer::pushClip(const Rect& clip, const EdgeFades& fades) {
    flush();
    Clip now{.area = clip, .faded = clip, .fades = fades};
    if (!m_clips.empty()) {
        const Clip& around = m_clips.back();
        now.area = clip.intersection(around.area);
        if (!fades) {
            now.faded = around.faded;
            now.fades = around.fades;
        }
    }
    m_clips.push_back(now);
    applyClip();
}

void Renderer::popClip() {
    flush();
    m_clips.pop_back();
    applyClip();
}

void Renderer::testAlpha(bool on, float threshold) {
    m_alphaTest = on;
    m_threshold = threshold;
    m_asked = {};
}

template <class Shape>
void Renderer::mark(int from, bool up, Shape shape) {
    flush();
    if (m_surface) {
        glEnable(GL_STENCIL_TEST);
        glColorMask(0, 0, 0, 0);
        drawWhereStencilIs(from);
        glStencilOp(GL_KEEP, GL_KEEP, up ? GL_INCR : GL_DECR);
    }
    shape();
    flush();
    if (!m_surface) return;
    glColorMask(1, 1, 1, 1);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

void Renderer::drawMasked(Node* stencil, const Transform& parent, float alphaThreshold, bool inverted,
                          const std::function<void()>& content) {
    const int around = m_masks, inside = around + 1;
    auto picture = [&] {
        const bool outerTest = m_alphaTest;
        const float outerThreshold = m_threshold;
        testAlpha(true, alphaThreshold);
        constexpr bool parentMoved = true;  // this parent may not be the one of the last `visit`
        stencil->visit(*this, parent, parentMoved);
        flush();
        testAlpha(outerTest, outerThreshold);
    };
    auto everything = [&] {
        Vertex* v = quads(white(), {}, Shader::Normal, 1);
        for (int i = 0; i < 4; ++i)
            v[i] = {i % 2 ? m_size.width : 0, i / 2 ? m_size.height : 0, 0.5f, 0.5f, Color4()};
    };
    // Where the content is shown, the stencil is one higher than around it, so that masks can be nested.
    auto shape = [&] { inverted ? everything() : picture(); };
    constexpr bool up = true, down = false;
    mark(around, up, shape);
    if (inverted) mark(inside, down, picture);
    m_masks = inside;
    if (m_surface) drawWhereStencilIs(inside);
    content();
    m_masks = around;
    mark(inside, down, shape);  // restores the stencil
    if (!m_surface) return;
    if (around)
        drawWhereStencilIs(around);
    else
        glDisable(GL_STENCIL_TEST);
}

Texture* Renderer::white() {
    const uint8_t pixel[] = {255, 255, 255, 255};
    if (!m_white) m_white = Texture::create(*Image::create(1, 1, 4, pixel));
    return m_white;
}

void Renderer::fill(const Rect& area, Color4 color) {
    constexpr float middle = 0.5f;  // of the pixel
    Vertex* corners = quads(white(), {}, Shader::Normal, 1);
    for (int i = 0; corners && i < 4; ++i)
        corners[i] = {i % 2 ? area.maxX() : area.minX(), i / 2 ? area.maxY() : area.minY(), middle, middle,
                      color};
}

void Renderer::drawInto(unsigned frameBuffer, Size size, const std::function<void()>& draw) {
    flush();
    unsigned outerBuffer = m_frameBuffer;
    Size outerSize = m_size;
    int outerMasks = std::exchange(m_masks, 0);
    std::vector<Clip> outerClips = std::exchange(m_clips, {});
    if (m_surface) {
        useTarget(frameBuffer, size);
        glDisable(GL_SCISSOR_TEST);
        glDisable(GL_STENCIL_TEST);
        glEnable(GL_BLEND);
    }
    draw();
    flush();
    m_masks = outerMasks;
    m_clips = std::move(outerClips);
    if (!m_surface) return;
    useTarget(outerBuffer, outerSize);
    applyClip();
    if (m_masks) {
        glEnable(GL_STENCIL_TEST);
        drawWhereStencilIs(m_masks);
    }
}

Image* Renderer::picture() {
    if (!m_surface || m_size.width <= 0) return nullptr;
    const Pixels seen({{}, m_size}, 0);
    constexpr unsigned surface = 0;
    // Copies the whole surface with the bars beside the game's picture. Bars on opposite sides are equal.
    return copyFrameBuffer(surface, 2 * seen.x + seen.width, 2 * seen.y + seen.height);
}

}  // namespace engine
