// The curves of movements, and the pictures of effects.
#include <cmath>

#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

// The curves, as scripts number them. Those with "In" begin slowly, those with "Out" end slowly.
enum Curve : int {
    FourthOut = 0,
    FourthIn = 1,
    BackOut = 2,  // goes a little beyond its end, and returns
    BackIn = 3,   // first goes back a little
    Bounces = 4,
    BouncesEarly = 5,  // reaches its end after half of the time
    CircleIn = 6,
    CircleOut = 7,
    CubeIn = 8,
    CubeOut = 9,
    SquareOut = 10,
    SquareIn = 11,
};

// Returns the way of something that falls from 0 to 1 and bounces there, lower each time. `p`: how much of
// the time is over, from 0 to 1.
float bounce(float p) {
    constexpr float k = 7.5625f;
    if (p < 0.36363637f) return k * p * p;
    if (p < 0.72727275f) return k * (p - 1.5f / 2.75f) * (p - 1.5f / 2.75f) + 0.75f;
    if (p < 0.90909094f) return k * (p - 2.25f / 2.75f) * (p - 2.25f / 2.75f) + 0.9375f;
    return k * (p - 2.625f / 2.75f) * (p - 2.625f / 2.75f) + 0.984375f;
}

}  // namespace

float EffectTool::Elastic(int curve, float duration, float elapsed, float overshoot) {
    if (elapsed > duration || duration <= 0) return 1;
    const float p = elapsed / duration;  // how much of the time is over, from 0 to 1
    const float q = p - 1;
    const float s = overshoot == UsualOvershoot ? 1.70158f : overshoot;
    switch (Curve(curve)) {
        case FourthOut: return 1 - q * q * q * q;
        case FourthIn: return p * p * p * p;
        case BackOut: return q * q * ((s + 1) * q + s) + 1;
        case BackIn: return p * p * ((s + 1) * p - s);
        case Bounces: return bounce(p);
        case BouncesEarly: return elapsed > duration - elapsed ? 1 : bounce(elapsed / (duration - elapsed));
        case CircleIn: return 1 - std::sqrt(1 - p * p);
        case CircleOut: return std::sqrt(1 - q * q);
        case CubeIn: return p * p * p;
        case CubeOut: return q * q * q + 1;
        case SquareOut: return 1 - q * q;
        case SquareIn: return p * p;
    }
    return 1;
}

Texture* EffectTool::GetTexture(EP_TextureInfo& info, int index) {
    const bool isNumbered = info.type == EP_TextureInfo::NumberedPictures;
    const bool isKnown = isNumbered || info.type == EP_TextureInfo::OnePicture;
    if (index < 0 || size_t(index) >= info.textures.size() || !isKnown) return nullptr;
    Ptr<Texture>& slot = info.textures[size_t(index)];
    if (!slot) slot = TextureCache::load(isNumbered ? formatText(info.file, index) : info.file);
    return slot;
}
