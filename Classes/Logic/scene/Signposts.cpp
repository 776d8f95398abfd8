#include "Classes/Logic/scene/Signposts.h"

#include <algorithm>

#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/LastTap.h"
#include "engine/actions/Actions.h"

using engine::Point;

namespace {

enum : uint32_t { TextHeroBattle = 34281, TextNightOnHedge = 34476, TextSandTable = 40015 };

struct Choice {
    HillChoice node;
    uint32_t name;
    Point place;  // offset from about the middle of the signpost's area
};
struct Signpost {
    HillArea area;
    bool leavesMap;  // its choices leave the map
    Choice choices[2];
};
constexpr Point atRight{400, 0}, atLeft{-400, 0}, belowLeft{-400, -300}, aboveLeft{-400, 300};
constexpr Signpost signposts[] = {
    {.area = AlarmGround,
     .leavesMap = false,
     .choices = {{ChoiceDefence, TextNightOnHedge, atRight}, {ChoiceHeroBattle, TextHeroBattle, atLeft}}},
    {.area = MeetingGround,
     .leavesMap = false,
     .choices = {{ChoiceTeamDefence, Texts::TeamDefence, atRight},
                 {ChoiceTeamDungeon, Texts::TeamDungeon, atLeft}}},
    {.area = TrailGround,
     .leavesMap = true,
     .choices = {{ChoiceMoor, Texts::Moor, belowLeft}, {ChoiceSandTable, TextSandTable, aboveLeft}}},
};

const Signpost* signpostIn(int area) {
    for (const Signpost& post : signposts)
        if (post.area == area) return &post;
    return nullptr;
}

// Adds the name of a choice, which pops up below it.
void addName(INode* choice, uint32_t text) {
    constexpr float width = 300, height = 40, below = 300;
    constexpr float seconds = 0.12f, firstScale = 1, lastScale = 2.4f;
    auto label = makeControl<D_Label>(width, height);
    label->SetBmpFont("font_1.fnt");
    label->SetFontSize(float(g_FontFixed + 26));
    label->SetColor({255, 255, 255});
    label->SetTextId(text);
    label->setPlacedByCorner(false);
    // Undoes the choice's scale, which would also apply to its name.
    const float inverse = 1 / choice->getScale();
    label->setPosition(0, -below * inverse);
    label->setScale(firstScale * inverse);
    constexpr int overChoice = 1, noTag = -1;
    choice->CustomAddNode(label, overChoice, noTag);
    label->run(engine::ScaleTo::create(seconds, lastScale * inverse));
}

}  // namespace

bool Signposts::show(NormalMap& map, int area) {
    const Signpost* post = signpostIn(area);
    if (!post) return false;
    close(map);
    constexpr int middle = 3;  // column and row of the middle of a signpost's area
    const Point ground = map.grid().GetMapPositionByCell(area, middle, middle, CellPoint::TopCorner);
    for (size_t i = 0; i < m_choices.size(); ++i) {
        const Choice& choice = post->choices[i];
        INode* node = NodeManager::GetInstance()->GetNode(choice.node);
        node->setPosition(ground + choice.place);
        node->Play(0);
        map.AddNode(node, nullptr, LayerTop);
        addName(node, choice.name);
        m_choices[i] = node;
    }
    m_area = area;
    // Moves the camera to the middle between the choices, so that the icons at the edge cover neither.
    constexpr float seconds = 0.3f;
    const Point between = ground + (post->choices[0].place + post->choices[1].place) * 0.5f;
    map.CameraMoveTo(int(between.x), int(between.y), seconds);
    return true;
}

INode* Signposts::choice(int node) const {
    const Signpost* post = signpostIn(m_area);
    for (size_t i = 0; post && i < m_choices.size(); ++i)
        if (post->choices[i].node == node) return m_choices[i].get();
    return nullptr;
}

void Signposts::close(NormalMap& map) {
    m_area = 0;
    for (auto& choice : m_choices) map.RemoveNode(std::exchange(choice, nullptr).get());
}

Signposts::Tap Signposts::tapped(NormalMap& map, Point at) {
    const Signpost* post = signpostIn(m_area);
    if (!post || !m_choices[0]) return Tap::Missed;
    if (LastTap::isDoubleTap()) return Tap::Over;  // the first tap has opened the choices
    const auto touched = std::ranges::find_if(
        m_choices, [at](INode* choice) { return choice && NormalMap::NodeTouched(choice, at); });
    const bool hit = touched != m_choices.end();
    if (hit && !Shortcuts::go(From::Signpost, post->choices[touched - m_choices.begin()].node))
        return Tap::Over;  // the player was told why he can't do this, and can choose again
    close(map);
    if (post->leavesMap) return Tap::Over;
    return hit ? Tap::Opened : Tap::Missed;
}
