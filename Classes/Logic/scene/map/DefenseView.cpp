#include "Classes/Logic/scene/map/DefenseView.h"

using namespace engine;

namespace {

constexpr int TileCells = 2;  // a tile covers 2 × 2 cells

// The tiles of the picture, from top to bottom. Their names list the open sides: those with a free cell
// beside the tile.
enum Tile { Closed, Left, Up, Right, Down, LeftUp, RightDown, LeftDown, UpRight };

Tile tileAt(const DefenseInfo& info, int column, int row) {
    const auto isOpen = [&](int columns, int rows) {
        return info.GetCellValue(column + columns, row + rows) == DefenseInfo::Free;
    };
    const bool left = isOpen(-TileCells, 0), up = isOpen(0, -TileCells);
    const bool right = isOpen(TileCells, 0), down = isOpen(0, TileCells);
    if (left && up) return LeftUp;
    if (up && right) return UpRight;
    if (right && down && !left) return RightDown;
    const bool hasTwo = left + up + right + down > 1;  // there is no tile for opposite sides
    if (hasTwo) return LeftDown;
    return left ? Left : up ? Up : right ? Right : down ? Down : Closed;
}

}  // namespace

DefenseView::DefenseView(const std::string& picture) {
    constexpr int capacity = 1000;  // the batch can hold more pictures
    init(picture, capacity);
}

void DefenseView::show(const DefenseInfo& info, const AreaInfo& area) {
    removeChildren();
    const float width = area.CellWidth, height = area.CellHeight;
    const float across = (info.columns() - info.rows()) / 2.f, down = (info.columns() + info.rows()) / 2.f;
    constexpr float gap = 10;     // distance between the tiles in the picture
    constexpr float overlap = 2;  // how far a tile reaches beyond its cells on each side
    for (int row = 0; row < info.rows(); row += TileCells)
        for (int column = 0; column < info.columns(); column += TileCells) {
            if (!info.isMargin(column, row)) continue;
            const float top = float(tileAt(info, column, row)) * (TileCells * height + gap) - overlap;
            Sprite* tile = Sprite::create(
                getTexture(), {0, top, TileCells * width + 2 * overlap, TileCells * height + 2 * overlap});
            tile->setAnchor({0.5f, 0.5f});
            tile->setPosition(width / 2 * (column - row + across),
                              height / 2 * (down - column - row) - height + 1);
            addChild(tile);
        }
}

void DefenseView::SetFadeOutCallback(float seconds, const Callback<void()>& ended, float startAlpha) {
    m_ended = ended;
    setAlpha(startAlpha);
    m_fadeSpeed = 255 / seconds;
    schedule(bind(this, &DefenseView::fade));  // needed each time, since leaving the map stops it
}

void DefenseView::stay() {
    m_fadeSpeed = 0;
    setAlpha(255);
}

void DefenseView::setAlpha(float alpha) {
    m_alpha = alpha;
    for (Node* tile : children()) static_cast<Sprite*>(tile)->setOpacity(uint8_t(m_alpha));
}

void DefenseView::fade(float dt) {
    if (!isFading()) return;
    m_alpha += dt * m_fadeSpeed;
    if (m_alpha >= 255) {
        m_alpha = 255;
        m_fadeSpeed = -m_fadeSpeed;
    } else if (m_alpha <= 0) {
        m_alpha = 0;
        m_fadeSpeed = 0;
    }
    setAlpha(m_alpha);
    if (!isFading()) m_ended();
}

DefenseViewManager* DefenseViewManager::GetInstance() {
    static auto* manager = new DefenseViewManager;
    return manager;
}

DefenseView* DefenseViewManager::GetSelfDefenseView(const DefenseInfo& info, const AreaInfo& area) {
    auto* view = autoreleased(new DefenseView(DefenseView::WhitePicture));
    view->show(info, area);
    return view;
}

DefenseView* DefenseViewManager::GetBattleDefenseView(const DefenseInfo& info, const AreaInfo& area) {
    if (!m_battle) {
        m_battle = Ptr<DefenseView>::adopt(new DefenseView(DefenseView::RedPicture));
        m_battle->show(info, area);
    }
    return m_battle;
}
