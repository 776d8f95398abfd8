#include "engine/render/SpriteBatch.h"

namespace engine {

SpriteBatch* SpriteBatch::create(const std::string& file, int capacity) {
    auto* batch = autoreleased(new SpriteBatch);
    return batch->init(file, capacity) ? batch : nullptr;
}

bool SpriteBatch::init(const std::string& file, int) {
    removeChildren();
    m_texture = TextureCache::load(file);
    if (!m_texture) return false;
    m_blend = m_texture->defaultBlend();
    return true;
}

void SpriteBatch::drawTree(Renderer& renderer) {
    const Blend* outer = renderer.overrideBlend(&m_blend);
    Node::drawTree(renderer);
    renderer.overrideBlend(outer);
}

}  // namespace engine
