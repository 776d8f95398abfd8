#include "Classes/UI/TeamDefend/GuardEditor.h"

#include "Classes/Data/Buildings.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextPlan = 34404,
    TextTurn = 34437,
    TextSave = 34439,
    TextNowDefault = 34443,
    TextNothingLaid = 34445,
    TextNoMoreOfThese = 992907,
    TextNoRoom = 992908
};
// The buttons of the chosen building, from left to right.
constexpr struct {
    GuardEditor::Action action;
    const char* control;
    uint32_t text;
} buttons[] = {{GuardEditor::Describe, "InfoBtn", Texts::About},
               {GuardEditor::Remove, "DelBtn", Texts::Clear},
               {GuardEditor::PostCrew, "BindHeroBtn", Texts::Crew},
               {GuardEditor::PostHero, "HeroInBtn", Texts::PostHero}};
constexpr int FirstGlow = 204, SecondGlow = 205;  // effects on the button that opens the box

GuardTown& town() { return *GuardTown::Instance(); }

bool isPossible(GuardEditor::Action action, const Building& building) {
    switch (action) {
        case GuardEditor::Describe:
        case GuardEditor::Remove: return true;
        case GuardEditor::PostCrew: return building.takesCrew();
        case GuardEditor::PostHero: return building.isA(HouseKind::HeroPorch);
    }
    return false;
}

// Returns the path of a card. The card's tag is its kind of building.
std::string card(int index) { return formatText("CanvasBuild.ItemCanvas%d", index); }

}  // namespace

D_Canvas* GuardEditor::canvas(const std::string& path) const {
    return m_frame->get<D_Canvas>("EditCanvas." + path);
}

void GuardEditor::attach(TeamDefendFrame* frame) {
    m_frame = frame;
    const auto tap = [this](const std::string& path, std::function<void()> tapped) {
        onTap(m_frame->get("EditCanvas." + path), this, std::move(tapped));
    };
    tap("BtnCanvas.BtnRest", [this] {
        town().clearMap();
        select(nullptr);
        enableSave(true);
        showProtector();
    });
    tap("BtnCanvas.BtnRotate", [this] {
        town().turn();
        enableSave(true);
    });
    tap("BtnCanvas.BtnSave", [this] {
        enableSave(false);
        save();
    });
    tap("TopCanvas.NextImg", [this] { turnTo(Next); });
    tap("TopCanvas.PreImg", [this] { turnTo(Previous); });
    tap("TopCanvas.IsDefaultCanvas", [this] {
        if (!town().makeDefault()) return;
        say(TextNowDefault);
        enableSave(false);
        showSlot();
    });
    tap("BulidImg", [this] {
        select(nullptr);
        showBox(true);
    });
    for (int i = 0; i < Cards; ++i) {
        tap(card(i), [=, this] { lay(i); });
        tap(card(i) + ".LvlUpImg",
            [=, this] { BuildUpgradeFrame::Instance()->ShowGuardKind(uint16_t(canvas(card(i))->getTag())); });
    }
    for (const auto& button : buttons)
        tap(std::string("ButtomCanvas.") + button.control, [this, action = button.action] { act(action); });
    m_guardian.attach(m_frame->get("EditCanvas.CanvasProtector"));
}

void GuardEditor::setText() {
    D_Canvas* all = m_frame->get<D_Canvas>("EditCanvas");
    all->SetText("BtnCanvas.BtnRest.Label", Texts::StartAgain);
    all->SetText("BtnCanvas.BtnRotate.Label", TextTurn);
    all->SetText("BtnCanvas.BtnSave.Label", TextSave);
    all->SetText("TopCanvas.IsDefaultCanvas.Label", Texts::InUse);
    for (const auto& button : buttons)
        all->SetText(formatText("ButtomCanvas.%s.NameLabel", button.control), button.text);
}

// --- Opening and closing

void GuardEditor::open() {
    m_way = Leaves;
    town().begin();
    load(UserLocalData::Instance()->GetIndex(LocalTeamDefend));
    showBox(true);
}

void GuardEditor::close() {
    m_glow.stop();
    m_chosen = 0;
    town().ResetAll();
}

void GuardEditor::load(int slot) {
    town().load(slot);
    select(nullptr);
    enableSave(false);
    showSlot();
    showProtector();
    refreshKinds();
}

void GuardEditor::closeClick() { turnTo(Leaves); }

void GuardEditor::turnTo(Way way) {
    m_way = way;
    if (town().differs()) return FormationAlertFrame::Instance()->Show(FormationTeamDefend);
    if (town().isCleared()) say(TextNothingLaid);
    goOn();
}

void GuardEditor::save() { say(town().SaveMap() ? Texts::LineupSaved : TextNothingLaid); }

void GuardEditor::goOn() {
    const Way way = std::exchange(m_way, Leaves);
    switch (way) {
        case Leaves: return m_frame->leave();
        case Previous: return load(town().slot() - 1);
        case Next: return load(town().slot() + 1);
    }
}

void GuardEditor::changed() {
    enableSave(town().differs());
    showProtector();
}

void GuardEditor::moved() {
    town().moveHeroes();
    enableSave(true);
}

void GuardEditor::enableSave(bool on) { canvas("BtnCanvas")->Enable("BtnSave", on); }

void GuardEditor::showSlot() {
    canvas("TopCanvas")->SetText("LabelName", formatText(GetTextInfo(TextPlan), town().slot() + 1));
    canvas("TopCanvas")->Show("IsDefaultCanvas.TickImg", town().isDefault());
}

void GuardEditor::showProtector() { m_guardian.show(town().GetBattleHeros(), StateTeamDefendBattle); }

// --- The chosen building

Building* GuardEditor::chosen() const { return town().GetBuilding(m_chosen); }

void GuardEditor::select(Building* building) {
    const int32_t id = building ? building->GetID() : 0;
    const bool isNew = std::exchange(m_chosen, id) != id;
    showBox(false);
    showButtons(isNew);
}

void GuardEditor::showButtons(bool animated) {
    const Building* building = chosen();
    auto* bar = canvas("ButtomCanvas");
    bar->setVisible(building);
    if (!building) return;
    bar->SetText("ButtomTitleLabel", formatText(GetTextInfo(Texts::NameAndLevel),
                                                GetTextInfo(uint32_t(building->GetBuildInfo()->NameId)),
                                                int(building->GetLvl())));
    m_buttons.clear();
    for (const auto& button : buttons) {
        D_Control* control = bar->Find(button.control);
        control->setVisible(false);
        if (isPossible(button.action, *building)) m_buttons.push_back(control);
    }
    ButtonRow::show(m_buttons, animated);
}

void GuardEditor::act(Action action) {
    Building* building = chosen();
    if (!building) return;
    const ScreenTarget target{.building = building->GetID()};
    switch (action) {
        case Describe: return BuildUpgradeFrame::Instance()->Show(building, BuildUpgradeFrame::Information);
        case PostCrew: return Screens::show("HeroTowerFrame", target);
        case PostHero: return Screens::show("HeroSiteFrame", target);
        case Remove:
            select(nullptr);
            town().remove(*building);
            enableSave(true);
            showProtector();
            refreshKinds();
    }
}

// --- The box

void GuardEditor::showBox(bool open) {
    canvas("CanvasBuild")->setVisible(open);
    D_Control* button = m_frame->get("EditCanvas.BulidImg");
    button->setVisible(!open);
    m_glow.stop();
    if (!open) {
        m_glow.add(FirstGlow, button);
        m_glow.add(SecondGlow, button);
        return;
    }
    refreshKinds();
    spreadCards();
}

// Moves the cards from the position of the last card to their own positions, while they grow.
void GuardEditor::spreadCards() {
    constexpr float gap = 8, secondsEach = 0.05f;
    const Point last = canvas(card(Cards - 1))->getPosition();
    for (int i = 0; i < Cards; ++i) {
        D_Canvas* item = canvas(card(i));
        const int places = Cards - 1 - i;  // between this card and the last one
        item->stopActions();
        item->setPosition(last);
        item->setScale(0.1f * float(10 - places));
        if (!places) continue;
        const float x = last.x - onwards(float(places) * (float(item->Width()) + gap));
        const float seconds = float(places) * secondsEach;
        item->run(Together::create({MoveTo::create(seconds, {x, last.y}), ScaleTo::create(seconds, 1)}));
    }
}

void GuardEditor::refreshKinds() {
    int index = 0;
    for (const auto& [id, kind] : playerTeamDefend->kinds())
        if (index < Cards) showKind(canvas(card(index++)), *kind);
    for (; index < Cards; ++index) canvas(card(index))->setVisible(false);
    update();
}

void GuardEditor::showKind(D_Canvas* item, const Building& kind) {
    constexpr float pictureScale = 0.3f;
    const uint16_t id = kind.GetBaseID();
    const T_BuildInfo* row = kind.GetBuildInfo();
    item->setVisible(true);
    item->setTag(id);
    item->SetText("LvNum", levelText(kind.GetLvl()));
    item->SetText("LabelNum", timesText(town().left(id)));
    item->Show("LvlUpImg", row && kind.GetLvl() < row->Levels.size());
    showBuildingPicture(item->Find("ImgBuild"), id, kind.GetLvl(), pictureScale);
}

void GuardEditor::update() {
    for (int i = 0; i < Cards; ++i) {
        D_Canvas* item = canvas(card(i));
        const Building* kind = playerTeamDefend->kind(uint16_t(item->getTag()));
        const bool isUpgraded = kind && !kind->IsIdle();
        item->Show("ProLvl", isUpgraded);
        if (!isUpgraded) continue;
        auto* bar = item->Find<D_Progress>("ProLvl");
        bar->SetMaximum(kind->GetSpareTotalTime());
        bar->SetContentValue(kind->GetSpareTotalTime() - int(kind->GetWorkTime()));
    }
}

void GuardEditor::lay(int index) {
    const auto kind = uint16_t(canvas(card(index))->getTag());
    if (!town().layAnywhere(kind)) return say(town().left(kind) < 1 ? TextNoMoreOfThese : TextNoRoom);
    enableSave(true);
    refreshKinds();
}
