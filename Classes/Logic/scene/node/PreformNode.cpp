#include "Classes/Logic/scene/node/PreformNode.h"

#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "engine/render/SpriteBatch.h"

using namespace engine;

void PreformNode::Play(int status) {
    if (status == m_status) return;
    stop();
    m_atlas = m_info ? m_info->entry<AtlasEntry>(AtlasEntry::Status) : nullptr;
    m_list = m_info ? m_info->entry<PreformEntry>(status) : nullptr;
    if (!m_atlas || !m_list) return;
    m_batch = SpriteBatch::create(m_atlas->file);
    if (m_batch) addChild(m_batch);
    m_status = status;
    m_elapsed = 0;
    m_next = 0;
    schedule(bind(this, &PreformNode::run));
    run(0);
}

void PreformNode::run(float dt) {
    m_elapsed += dt;
    const auto& pieces = m_list->pieces;
    while (m_next < pieces.size()) {
        // A time below 0 means that this piece and all after it are never shown.
        if (pieces[m_next].time < 0 || pieces[m_next].time > m_elapsed) return;
        show(pieces[m_next++]);
    }
    const Ptr<INode> kept(this);  // the handlers may delete this node
    stop();
    reportPlayStop();
    reportMoveEnd();
}

void PreformNode::show(const PreformEntry::Piece& piece) {
    using Piece = PreformEntry::Piece;
    if (!m_batch) return;
    Node* node = nullptr;
    if (piece.kind == Piece::Everything) {
        node = m_batch;
    } else if (piece.kind == Piece::New && piece.piece >= 0 && size_t(piece.piece) < m_atlas->pieces.size()) {
        node = Sprite::create(m_batch->getTexture(), m_atlas->pieces[size_t(piece.piece)]);
        m_batch->addChild(node, piece.order);
    }
    if (!node) return;
    node->setPosition(piece.x, piece.y);
    node->setScale(piece.scaleX, piece.scaleY);
    node->setRotationX(piece.rotationX);
    node->setRotationY(piece.rotationY);
    constexpr int onlySettings = 0;
    if (piece.effect > 0) EffectPlayer2::GetInstance()->Play(node, piece.effect, onlySettings);
}

void PreformNode::stop() {
    m_status = -1;
    unschedule(bind(this, &PreformNode::run));
    m_batch = nullptr;
    removeChildren();  // this also ends their effect scripts
}

float PreformNode::MoveTo(float, float x, float y) {
    Play(Facing::towards(x - getPositionX(), y - getPositionY()));
    return 0;
}
