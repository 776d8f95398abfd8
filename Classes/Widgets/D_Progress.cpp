#include "Classes/Widgets/D_Progress.h"

#include <algorithm>

#include "engine/render/NineSlice.h"

using namespace engine;

namespace {

constexpr float fullBarFrames = 80;  // how long an animated bar needs from empty to full

int rounded(float value) { return int(value + 0.5f); }

}  // namespace

D_Progress::D_Progress(float width, float height) : D_Control(CtrlProgress) {
    setContentSize({width, height});
}

void D_Progress::AppendContent(D_CtrlImgType kind, const std::string& name, int index) {
    if (index < 0 || index >= int(m_layers.size())) {
        index = int(m_layers.size());
        m_layers.emplace_back();
    }
    D_ProgressContent& layer = m_layers[index];
    if (layer.node) layer.node->remove();
    layer.value = 0;
    layer.picture = {kind, name};
    Picture shown = layer.picture;
    shown.resolve();
    layer.node = makeNineSlice(shown);
    if (!layer.node) return;
    const Size size = getContentSize();
    layer.node->setAnchor({0, 0});
    layer.node->setContentSize({size.width - m_inside, size.height - m_inside});
    layer.node->setScaleX(0);  // empty
    addChild(layer.node, index);
}

void D_Progress::draw(const D_ProgressContent& layer, int value) {
    if (!layer.node || (m_direction != ProgressFromLeft && m_direction != ProgressFromRight)) return;
    const float width = getContentSize().width - m_inside;
    const float ratio = m_maximum ? std::max(float(value) / m_maximum, 0.f) : 0;
    const float x = m_direction == ProgressFromRight ? width - width * ratio : 0;
    layer.node->setScaleX(ratio);
    layer.node->setPosition(x + m_inside / 2, m_inside / 2);
}

void D_Progress::SetMaximum(int maximum) {
    m_maximum = maximum;
    for (D_ProgressContent& layer : m_layers) {
        layer.value = std::min(layer.value, maximum);
        draw(layer, layer.value);
    }
}

void D_Progress::SetContentValue(int value, bool animated) {
    value = std::min(value, m_maximum);
    for (int i = 0; i < int(m_layers.size()); ++i) {
        D_ProgressContent& layer = m_layers[i];
        if (animated) {
            m_shown.emplace(i, float(layer.value));  // a layer that is still moving goes on from where it is
            layer.value = value;
        } else {
            m_shown.erase(i);
            layer.value = value;
            draw(layer, value);
        }
    }
    if (animated && !m_animating && !m_layers.empty()) {
        m_animating = true;
        schedule(bind(this, &D_Progress::step));
    }
}

// The bar moves by frames, not by time.
void D_Progress::step(float) {
    const float stride = float(m_maximum) / fullBarFrames;
    for (auto it = m_shown.begin(); it != m_shown.end();) {
        const D_ProgressContent& layer = m_layers[it->first];
        float& shown = it->second;
        if (rounded(shown) == layer.value) {
            draw(layer, layer.value);
            it = m_shown.erase(it);
            continue;
        }
        const bool falls = shown > layer.value;
        shown += falls ? -stride : stride;
        const bool hasArrived = falls ? rounded(shown) <= layer.value : rounded(shown) >= layer.value;
        if (hasArrived) shown = float(layer.value);
        draw(layer, int(shown));
        ++it;
    }
    if (!m_shown.empty()) return;
    m_animating = false;
    unschedule(bind(this, &D_Progress::step));
}

void D_Progress::SetLayerValue(int value, int index) {
    if (index < 0 || index >= int(m_layers.size())) return;
    m_layers[index].value = std::min(value, m_maximum);
    draw(m_layers[index], m_layers[index].value);
}

void D_Progress::ModifyContentValue(int delta) { SetLayerValue(GetCurrentValue() + delta, 0); }

int D_Progress::GetCurrentValue(int index) const {
    return index >= 0 && index < int(m_layers.size()) ? m_layers[index].value : 0;
}

void D_Progress::SetDirection(D_ProgressDir direction) {
    if (direction == m_direction) return;
    m_direction = direction;
    for (const D_ProgressContent& layer : m_layers) draw(layer, layer.value);
}

void D_Progress::ResetSize(float width, float height) {
    setContentSize({width, height});
    for (D_ProgressContent& layer : m_layers) {
        if (!layer.node) continue;
        layer.node->setContentSize({width, height});
        layer.node->setScaleX(1);
    }
}

// A bar that leaves the scene while it moves goes on when it returns.
void D_Progress::onEnter() {
    D_Control::onEnter();
    if (m_animating) schedule(bind(this, &D_Progress::step));
}

void D_Progress::onExit() {
    if (m_animating) unschedule(bind(this, &D_Progress::step));
    D_Control::onExit();
}

D_Control* D_Progress::Clone() {
    auto* copy = makeControl<D_Progress>(getContentSize().width, getContentSize().height);
    copy->m_direction = m_direction;
    copy->m_maximum = m_maximum;
    copy->m_inside = m_inside;
    for (const D_ProgressContent& layer : m_layers)
        if (!layer.picture.empty()) copy->AppendContent(layer.picture.kind, layer.picture.name);
    copy->SetContentValue(GetCurrentValue());
    copy->AttributeClone(this);
    return copy;
}
