// `read` takes the values from the particle file. `update` then makes, moves and deletes particles in each
// frame.
#include "engine/particles/ParticleSystem.h"

#include <zlib.h>

#include <numbers>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/files/PropertyList.h"
#include "engine/particles/ParticleQuad.h"

namespace engine {

namespace {

constexpr size_t mostParticles = 4096;       // a limit for broken files
constexpr size_t largestPicture = 16 << 20;  // bytes, unpacked
constexpr float sameSize = -1;     // in a file, as the finish size: the particle keeps its first size
constexpr float circlingType = 1;  // in a file, as the type: particles circle around the source

float radians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

std::string fromBase64(std::string_view text) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string bytes;
    uint32_t bits = 0;
    int count = 0;
    for (char c : text) {
        const size_t value = digits.find(c);
        if (value == digits.npos) continue;  // skips line breaks and the padding at the end
        bits = bits << 6 | uint32_t(value);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        bytes += char(bits >> count & 255);
    }
    return bytes;
}

// Unpacks gzip or zlib data. Empty if it is broken.
std::string unpack(std::string_view packed) {
    z_stream stream{};
    constexpr int largestWindow = 15, gzipOrZlib = 32;
    if (inflateInit2(&stream, largestWindow + gzipOrZlib) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = uInt(packed.size());
    std::string plain;
    int result = Z_OK;
    while (result == Z_OK && plain.size() < largestPicture) {
        char part[16384];
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        result = inflate(&stream, Z_NO_FLUSH);
        plain.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);
    return result == Z_STREAM_END ? plain : std::string();
}

Texture* pictureOf(const std::string& file, const PropertyList& list) {
    if (const std::string& name = list["textureFileName"].text(); !name.empty()) {
        std::string path = file.substr(0, file.find_last_of('/') + 1) + name;
        for (const char* ending : {"", ".pvr.ccz"})
            if (Texture* texture = TextureCache::load(path + ending)) return texture;
    }
    const std::string& data = list["textureImageData"].text();
    Image* image = data.empty() ? nullptr : Image::create(unpack(fromBase64(data)));
    return image ? Texture::create(*image) : nullptr;
}

}  // namespace

float ParticleSystem::Spread::pick() const { return mean + variance * (random01() * 2 - 1); }

ParticleSystem::Tint ParticleSystem::SpreadTint::pick() const {
    auto part = [](const Spread& spread) { return std::clamp(spread.pick(), 0.f, 1.f); };
    return {part(red), part(green), part(blue), part(alpha)};
}

ParticleSystem* ParticleSystem::create(const std::string& file) {
    auto* system = autoreleased(new ParticleSystem);
    return system->init(file) ? system : nullptr;
}

bool ParticleSystem::init(const std::string& file) {
    auto bytes = readFile(file);
    if (!bytes) return false;
    PropertyList list = PropertyList::parse(*bytes);
    m_texture = pictureOf(file, list);
    read(list);
    if (!m_texture || m_most == 0 || !(m_life.mean > 0)) {
        log("particle file is broken or has no picture: %s", file.c_str());
        return false;
    }
    m_elapsed = m_due = 0;
    m_particles.clear();
    m_particles.reserve(m_most);
    scheduleUpdate();
    return true;
}

void ParticleSystem::read(const PropertyList& list) {
    auto number = [&](const char* key) {
        double value = list[key].number();
        return std::isfinite(value) ? float(value) : 0.f;
    };
    auto spread = [&](const char* key, const char* variance) {
        return Spread{number(key), number(variance)};
    };
    m_most = size_t(std::clamp(number("maxParticles"), 0.f, float(mostParticles)));
    m_duration = number("duration");
    m_life = spread("particleLifespan", "particleLifespanVariance");
    m_angle = spread("angle", "angleVariance");
    m_startSize = spread("startParticleSize", "startParticleSizeVariance");
    m_finishSize = spread("finishParticleSize", "finishParticleSizeVariance");
    m_startRotation = spread("rotationStart", "rotationStartVariance");
    m_finishRotation = spread("rotationEnd", "rotationEndVariance");
    m_sourceX.variance = number("sourcePositionVariancex");
    m_sourceY.variance = number("sourcePositionVariancey");
    setPosition(number("sourcePositionx"), number("sourcePositiony"));

    auto tint = [&](const std::string& when) {
        auto part = [&](const char* color) {
            return spread((when + "Color" + color).c_str(), (when + "ColorVariance" + color).c_str());
        };
        return SpreadTint{part("Red"), part("Green"), part("Blue"), part("Alpha")};
    };
    m_startTint = tint("start");
    m_finishTint = tint("finish");

    m_circling = number("emitterType") == circlingType;
    m_speed = spread("speed", "speedVariance");
    m_gravity = {number("gravityx"), number("gravityy")};
    m_outward = spread("radialAcceleration", "radialAccelVariance");
    m_sideways = spread("tangentialAcceleration", "tangentialAccelVariance");
    m_startRadius = spread("maxRadius", "maxRadiusVariance");
    m_finishRadius = spread("minRadius", "minRadiusVariance");
    m_turning = spread("rotatePerSecond", "rotatePerSecondVariance");
    auto factor = [&](const char* key) { return int(std::clamp(number(key), 0.f, 65535.f)); };
    m_blend = {factor("blendFuncSource"), factor("blendFuncDestination")};
}

void ParticleSystem::emit() {
    Particle p{};
    p.left = m_life.pick();
    if (!(p.left > 0)) return;
    p.place = {m_sourceX.pick(), m_sourceY.pick()};
    p.angle = radians(m_angle.pick());
    if (m_circling) {
        p.turning = radians(m_turning.pick());
        p.radius = m_startRadius.pick();
        p.growing = (m_finishRadius.pick() - p.radius) / p.left;
    } else {
        p.speed = Point{std::cos(p.angle), std::sin(p.angle)} * m_speed.pick();
        p.outward = m_outward.pick();
        p.sideways = m_sideways.pick();
    }
    p.size = std::max(0.f, m_startSize.pick());
    if (m_finishSize.mean != sameSize) p.sizeChange = (std::max(0.f, m_finishSize.pick()) - p.size) / p.left;
    p.rotation = m_startRotation.pick();
    p.rotationChange = (m_finishRotation.pick() - p.rotation) / p.left;
    p.tint = m_startTint.pick();
    Tint end = m_finishTint.pick();
    p.tintChange = {(end.red - p.tint.red) / p.left, (end.green - p.tint.green) / p.left,
                    (end.blue - p.tint.blue) / p.left, (end.alpha - p.tint.alpha) / p.left};
    move(p, 0);  // puts a circling particle on its circle
    m_particles.push_back(p);
}

void ParticleSystem::move(Particle& p, float dt) const {
    if (m_circling) {
        p.angle += p.turning * dt;
        p.radius += p.growing * dt;
        p.place = Point{std::cos(p.angle), std::sin(p.angle)} * -p.radius;
    } else {
        float distance = p.place.length();
        Point away = distance > 0 ? p.place * (1 / distance) : Point();
        Point pull = away * p.outward + Point{-away.y, away.x} * p.sideways + m_gravity;
        p.speed = p.speed + pull * dt;
        p.place = p.place + p.speed * dt;
    }
    p.size = std::max(0.f, p.size + p.sizeChange * dt);
    p.rotation += p.rotationChange * dt;
    p.tint.red += p.tintChange.red * dt;
    p.tint.green += p.tintChange.green * dt;
    p.tint.blue += p.tintChange.blue * dt;
    p.tint.alpha += p.tintChange.alpha * dt;
}

void ParticleSystem::update(float dt) {
    for (size_t i = 0; i < m_particles.size();) {
        Particle& p = m_particles[i];
        p.left -= dt;
        if (p.left > 0) {
            move(p, dt);
            ++i;
        } else {
            p = m_particles.back();
            m_particles.pop_back();
        }
    }
    const bool isMaking = m_duration < 0 || m_elapsed < m_duration;
    if (isMaking) {
        m_elapsed += dt;
        // After a long frame, at most `m_most` particles are made at once.
        m_due = std::min(m_due + dt * float(m_most) / m_life.mean, float(m_most));
        for (; m_due >= 1; --m_due)
            if (m_particles.size() < m_most) emit();
    } else if (m_particles.empty() && m_removedWhenFinished) {
        remove();
    }
}

Color4 ParticleSystem::colorOf(const Tint& tint) const {
    // With the usual ways of blending, the tint has to be multiplied by alpha if the texture's colours are.
    const bool multiplied = m_texture->isPremultiplied() &&
                            (m_blend.source == Blend::SourceAlpha || m_blend == Blend::usual(true));
    auto byte = [](float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    float k = multiplied ? std::clamp(tint.alpha, 0.f, 1.f) : 1;
    return {byte(tint.red * k), byte(tint.green * k), byte(tint.blue * k), byte(tint.alpha)};
}

void ParticleSystem::draw(Renderer& renderer) {
    if (m_particles.empty()) return;
    Blend blend = m_blend;
    if (m_texture->isPremultiplied() && blend.source == Blend::SourceAlpha)
        blend.source = Blend::One;  // the colours are multiplied by alpha already
    const Transform& t = drawTransform();
    for (const Particle& p : m_particles) {
        Vertex* v = renderer.quads(m_texture, blend, Shader::Normal, 1);
        if (!v) return;
        const ParticleQuad quad{
            .middle = p.place, .size = {p.size, p.size}, .degrees = p.rotation, .color = colorOf(p.tint)};
        quad.write(v, t);
    }
}

}  // namespace engine
