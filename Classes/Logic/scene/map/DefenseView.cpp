#include "Classes/Logic/scene/map/DefenseView.h"

using namespace engine;

namespace {

// Returns the tile for a cell, by the sides without a marked cell beside them. From top to bottom the picture
// has tiles without an open side, open to the left, up, right or down, and open to two sides.
int tileAt(const DefenseInfo& info, int column, int row) {
    enum { Left, Up, Right, Down };
    constexpr std::pair<int, int> neighbours[] = {{-2, 0}, {0, -2}, {2, 0}, {0, 2}};
    int open[2] = {}, count = 0;
    for (int side = Left; side <= Down && count < 2; ++side)
        if (!info.GetCellValue(column + neighbours[side].first, row + neighbours[side].second))
            open[count++] = side;
    if (count < 2) return count ? 1 + open[0] : 0;
    if (open[0] == Left && open[1] == Up) return 5;
    if (open[0] == Right && open[1] == Down) return 6;
    if (open[0] == Up && open[1] == Right) return 8;
    return 7;
}

}  // namespace

DefenseView::DefenseView(const std::string& picture) {
    constexpr int manyTiles = 1000;
    init(picture, manyTiles);
}

void DefenseView::show(const DefenseInfo& info, const AreaInfo& area) {
    removeChildren();
    const float width = area.CellWidth, height = area.CellHeight;
    const float across = (info.columns() - info.rows()) / 2.f, down = (info.columns() + info.rows()) / 2.f;
    for (int row = 0; row < info.rows(); row += 2)
        for (int column = 0; column < info.columns(); column += 2) {
            if (!info.isMargin(column, row)) continue;
            // A tile covers 2 × 2 cells, and overlaps the tiles beside it by 2 units.
            const float top = tileAt(info, column, row) * (2 * height + 10) - 2;
            Sprite* tile = Sprite::create(getTexture(), {0, top, 2 * width + 4, 2 * height + 4});
            tile->setAnchor({0.5f, 0.5f});
            tile->setPosition(width / 2 * (column - row + across),
                              height / 2 * (down - column - row) - height + 1);
            addChild(tile);
        }
}

void DefenseView::SetFadeOutCallback(float seconds, const Callback<void()>& ended, float startAlpha) {
    m_ended = ended;
    setAlpha(startAlpha);
    m_step = 255 / seconds;
    schedule(bind(this, &DefenseView::fade));  // needed each time, since leaving the map stops it
}

void DefenseView::stay() {
    m_step = 0;
    setAlpha(255);
}

void DefenseView::setAlpha(float alpha) {
    m_alpha = alpha;
    for (Node* tile : children()) static_cast<Sprite*>(tile)->setOpacity(uint8_t(m_alpha));
}

void DefenseView::fade(float dt) {
    if (m_step == 0) return;
    m_alpha += dt * m_step;
    if (m_alpha >= 255) {
        m_alpha = 255;
        m_step = -m_step;
    } else if (m_alpha <= 0) {
        m_alpha = m_step = 0;
    }
    setAlpha(m_alpha);
    if (m_step == 0) m_ended();
}

DefenseViewManager* DefenseViewManager::GetInstance() {
    static auto* manager = new DefenseViewManager;
    return manager;
}

DefenseView* DefenseViewManager::GetSelfDefenseView(const DefenseInfo& info, const AreaInfo& area) {
    auto* view = autoreleased(new DefenseView("map/FillAreaWhite.png.pvr.ccz"));
    view->show(info, area);
    return view;
}

DefenseView* DefenseViewManager::GetBattleDefenseView(const DefenseInfo& info, const AreaInfo& area) {
    if (!m_battle) {
        m_battle = Ptr<DefenseView>::adopt(new DefenseView(DefenseView::InBattle));
        m_battle->show(info, area);
    }
    return m_battle;
}
