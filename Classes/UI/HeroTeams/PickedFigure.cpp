#include "Classes/UI/HeroTeams/PickedFigure.h"

#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/actions/Actions.h"

using engine::ScaleTo;

void PickedFigure::mark(INode* figure) {
    constexpr int signNode = 2145, onlyAction = 0, behindFigure = -1, noTag = -1;
    constexpr float larger = 1.3f, seconds = 0.15f;
    if (m_sign) m_sign->remove();
    m_sign = nullptr;
    if (m_figure) {
        m_figure->stopActions();
        m_figure->setScale(m_scale);
        m_figure->StopFlashing();
    }
    m_figure = figure;
    if (!figure) return;
    m_scale = figure->getScale();
    figure->run(engine::Sequence::create(ScaleTo::create(seconds, m_scale * larger),
                                         ScaleTo::create(seconds, m_scale)));
    m_sign = NodeManager::GetInstance()->GetNode(signNode);
    if (!m_sign) return;
    figure->CustomAddNode(m_sign, behindFigure, noTag);
    m_sign->PlayWithoutMap();
    m_sign->Play(onlyAction);
}
