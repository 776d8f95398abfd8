// Part of `GameFrame`: the icons at the screen's edge, and entries of menus whose state changes.
#include <algorithm>
#include <map>

#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

// A hidden icon in the layout: the template of all icons that the layout doesn't have, and their first place.
constexpr const char* IconTemplate = "CityDoor";

// The functions that `City::setIconState` has set, by the menu entry's control.
std::map<std::string, std::function<CityIcon()>>& menuEntries() {
    static std::map<std::string, std::function<CityIcon()>> all;
    return all;
}

std::vector<EdgeIcon>& edgeIcons() {
    static std::vector<EdgeIcon> all;
    return all;
}

}  // namespace

void City::addIcon(EdgeIcon edgeIcon) {
    const auto place = std::ranges::upper_bound(edgeIcons(), edgeIcon.stay, {}, &EdgeIcon::stay);
    edgeIcons().insert(place, std::move(edgeIcon));
}
void City::setIconState(const std::string& entry, std::function<CityIcon()> state) {
    menuEntries()[entry] = std::move(state);
}

CityIcon GameFrame::menuEntryState(const std::string& entry) {
    const auto known = menuEntries().find(entry);
    return known == menuEntries().end() ? CityIcon{} : known->second();
}

// Returns the width of the background behind a time.
static float pillWidth(D_Label* time) { return time->getFontContentSize().width + uiScaled(20); }

// Shows a background behind an icon's time, so that it can be read over buildings.
static void fitPill(D_Canvas* icon) {
    D_Control* pill = icon->GetControl("TimePill");
    if (!pill) return;
    auto* time = icon->Find<D_Label>("TimeLabel");
    pill->setVisible(!time->GetText().empty());
    const float width = pillWidth(time);
    pill->setContentSize({width, pill->getContentSize().height});
    pill->setPositionX((float(icon->Width()) - width) / 2);
}

static void showIcon(D_Canvas* canvas, const CityIcon& icon) {
    canvas->setVisible(icon.shown);
    if (!icon.shown) return;
    if (!icon.picture.empty()) canvas->SetPicture("Img", icon.picture);
    canvas->Find<D_Image>("Img")->SetGray(icon.grey);
    if (auto* time = dynamic_cast<D_Label*>(canvas->GetControl("TimeLabel"))) time->SetText(icon.time);
    fitPill(canvas);
    if (D_Control* badge = canvas->GetControl("ImgBk")) badge->setVisible(icon.news);
}

void GameFrame::refreshIcons() {
    if (!layout() || m_hidden) return;
    refreshEdgeIcons();
    // If no feature sets the state of the world boss's entry, the entry stays as it is in the layout.
    if (auto known = menuEntries().find(City::WorldBossEntry); known != menuEntries().end())
        showIcon(get<D_Canvas>(City::WorldBossEntry), known->second());
}

// Returns the width that an icon needs for its picture and time.
static float widthOf(D_Canvas* icon) {
    auto* time = dynamic_cast<D_Label*>(icon->GetControl("TimeLabel"));
    const bool runsOut = time && !time->GetText().empty();
    return std::max(float(icon->Width()), runsOut ? pillWidth(time) : 0);
}

// Places the icons below each other along the screen's edge. Those that would cover the button of the attack
// menu are in further columns.
void GameFrame::refreshEdgeIcons() {
    auto* first = get<D_Canvas>(IconTemplate);
    first->setVisible(false);
    const float inwards = IsArial() ? 1 : -1;
    const float outermost = first->getPositionX() + (IsArial() ? 0 : float(first->Width()));
    const float lowest = uiScaled(140), step = uiScaled(82), gap = uiScaled(8);
    float width = uiScaled(76);  // width of a column: at least this, and as much as its widest icon needs
    std::vector<D_Canvas*> shown;
    for (const EdgeIcon& edgeIcon : edgeIcons()) {
        D_Canvas*& icon = m_edgeIcons[edgeIcon.name];
        if (!icon) icon = makeEdgeIcon(edgeIcon);
        showIcon(icon, edgeIcon.state());
        if (!icon->isVisible()) continue;
        shown.push_back(icon);
        width = std::max(width, widthOf(icon));
    }
    Point place{outermost, first->getPositionY()};
    for (D_Canvas* icon : shown) {
        if (place.y < lowest) place = {place.x + inwards * (width + gap), first->getPositionY()};
        icon->setPosition({place.x + (inwards * width - float(icon->Width())) / 2, place.y});
        icon->setVisible(!isUnderMenu(icon));  // an icon half behind the menu would look broken
        place.y -= step;
    }
}

// Returns the layout's control of this name. If there is none, copies the layout's template.
D_Canvas* GameFrame::makeEdgeIcon(const EdgeIcon& edgeIcon) {
    constexpr int behindPanels = -1;
    D_Canvas* root = layout()->GetRoot();
    auto* icon = optional<D_Canvas>(edgeIcon.name);
    if (!icon) {
        auto* pattern = get<D_Canvas>(IconTemplate);
        icon = static_cast<D_Canvas*>(pattern->Clone());
        root->Append(icon, edgeIcon.name);
        // The icon gets touches with the town, not before the windows above it. The new priority only counts
        // once touches are switched off and on.
        icon->SetEvtPriority(pattern->GetEvtPriority());
        icon->SetTouchEnable(false);
        icon->SetTouchEnable(true);
    }
    root->reorder(icon, behindPanels);
    icon->SetPicture("Img", edgeIcon.picture);
    onTap(icon, this, [this, open = edgeIcon.open] {
        UnExpandAll();
        open();
    });
    return icon;
}

// Lets one icon glint, each in turn. If all did at once, none would be noticed.
void GameFrame::shineEdgeIcons() {
    std::vector<const EdgeIcon*> shining;
    for (const EdgeIcon& edgeIcon : edgeIcons())
        if (const auto icon = m_edgeIcons.find(edgeIcon.name);
            !edgeIcon.glints.empty() && icon != m_edgeIcons.end() && icon->second->isVisible())
            shining.push_back(&edgeIcon);
    if (shining.empty()) return;
    static size_t turn = 0;
    const EdgeIcon& edgeIcon = *shining[turn++ % shining.size()];
    for (int effect : edgeIcon.glints) m_shine.add(effect, m_edgeIcons[edgeIcon.name]);
}

// Shows or hides the entry of cooperative battles, the first of the attack menu. Without it the menu is
// narrower.
void GameFrame::ReflashMultiPveBtnState() {
    const bool shown = menuEntryState(City::CoopEntry).shown;
    if (std::exchange(m_togetherShown, shown) == shown) return;
    D_Control* together = m_attackMenu->Find(City::CoopEntry);
    const float width = together->getContentSize().width, change = shown ? width : -width;
    together->setVisible(shown);
    const Size size = m_attackMenu->getContentSize();
    m_attackMenu->setContentSize({size.width + change, size.height});
    if (IsArial()) return;  // there the menu is at the left edge, and its entries can stay
    for (const auto& control : m_attackMenu->controls())
        control->setPositionX(control->getPositionX() + change);
    m_attackMenu->setPositionX(m_attackMenu->getPositionX() - change);
}
