#include "Classes/Logic/scene/map/DefenseView.h"

using namespace engine;

namespace {

// The tiles of the picture, from top to bottom. Their names list the open sides: those without a marked cell
// beside the tile.
enum Tile { Closed, Left, Up, Right, Down, LeftUp, RightDown, LeftDown, UpRight };

Tile tileAt(const DefenseInfo& info, int column, int row) {
    const auto isOpen = [&](int columns, int rows) {
        return info.GetCellValue(column + columns, row + rows) == DefenseInfo::Free;
    };
    const bool left = isOpen(-2, 0), up = isOpen(0, -2), right = isOpen(2, 0), down = isOpen(0, 2);
    if (left && up) return LeftUp;
    if (up && right) return UpRight;
    if (right && down && !left) return RightDown;
    const bool hasTwo = left + up + right + down > 1;  // there is no tile for opposite sides
    if (hasTwo) return LeftDown;
    return left ? Left : up ? Up : right ? Right : down ? Down : Closed;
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
            // A tile covers 2 × 2 cells, and its picture reaches 2 units beyond them on each side.
            const float top = float(tileAt(info, column, row)) * (2 * height + 10) - 2;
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
