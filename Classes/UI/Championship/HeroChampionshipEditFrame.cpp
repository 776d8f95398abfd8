#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"

#include <algorithm>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using Model = Player_HeroChampionship;

namespace {

enum : uint32_t {
    TextEmpty = 34445,
    TextTeam = 117045,
    TextTalentUsed = 117051,
    TextInscriptionUsed = 117052,
    TextChooseTalent = 117056,
    TextChooseInscription = 117057
};
enum Side { Theirs = 0, Own = 1 };
constexpr int FacesThem = 1;  // down left
constexpr const char* lists[] = {"ListBoxHero", "ListBoxTalent", "ListBoxPosy"};
constexpr const char* emptyIcons[] = {"", "ui/res/frame/frame_talent.png", "ui/res/frame/frame_posy.png"};

void showFolk(D_Canvas* head, const T_HeroInfo* kind) {
    SetHeroBkgByRace(head->Find<D_Image>("ImgBkg"), heroCampTables().championshipOfCamps() ? kind->Race : 0);
}

ArenaScene* ground() { return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory); }
const CellTypeInfo* squareOf(int cell) {
    return ground() ? ground()->GetCellTypeInfoByCamp(Own, cell) : nullptr;
}

std::string iconOfTalent(uint16_t talent) {
    const T_SkillInfo* skill = skillOfTalent(talent);
    return skill ? skill->Icon : emptyIcons[HeroChampionshipEditFrame::Talents];
}
std::string iconOfInscription(const T_ChampionshipPosy& posy) {
    const T_EquipmentLvlInfo* row = gearTables().GetConsumeItemInfo(posy.Equipment[0]);
    return row ? formatText("icon/Posy/%d.png", row->Icon)
               : emptyIcons[HeroChampionshipEditFrame::Inscriptions];
}

}  // namespace

D_ListBox* HeroChampionshipEditFrame::list(List list) const {
    return get<D_ListBox>(std::string("CanvasBottom.") + lists[list]);
}

void HeroChampionshipEditFrame::_initUI() {
    BaseFrame::_initUI();
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasBack", [this] { back(); });
    onClick("CanvasCenter.CanvasRest", [this] {
        while (!m_team.empty()) leave(*m_team.begin());
        touched();
    });
    onClick("CanvasCenter.CanvasClear", [this] {
        if (m_picked == Nobody) return;
        leave(m_picked);
        touched();
    });
    onClick("CanvasCenter.CanvasSave", [this] {
        enable("CanvasCenter.CanvasSave", false);
        SaveTeam();
    });
}

void HeroChampionshipEditFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasCenter.CanvasRest.Label", Texts::ClearAll);
    setText("CanvasCenter.CanvasClear.Label", Texts::Clear);
    setText("CanvasCenter.CanvasSave.Label", Texts::Save);
    setText("CanvasRight.LabelTitle", TextTeam);
}

void HeroChampionshipEditFrame::_initData() {
    readSeason();
    if (ArenaScene* scene = ground()) {
        scene->SetHeroBaseVisible(Theirs, false);
        scene->SetHeroBaseVisible(Own, true);
        scene->CameraMoveToRight(0);
    }
    loadTeam();
    touched();
    enable("CanvasCenter.CanvasSave", false);
    StepManager::Instance()->checkStep(false);
}

void HeroChampionshipEditFrame::Close(bool animated) {
    pick(Nobody);
    while (!m_team.empty()) leave(*m_team.begin());
    m_equipped = m_chosen = Nobody;
    BaseFrame::Close(animated);
}

// --- What the season offers

void HeroChampionshipEditFrame::readSeason() {
    while (!m_team.empty()) leave(*m_team.begin());
    m_fighters.clear();
    for (auto& gear : m_gear) gear.clear();
    const ChampionshipMap* season = playerChampionship->ground();
    for (uint16_t hero : playerChampionship->pool(Model::Heroes))
        if (const auto* row = season ? arenaTables().GetChampionshipHero(season->Typ, hero) : nullptr)
            m_fighters.push_back({.kind = *row});
    for (uint16_t talent : playerChampionship->pool(Model::Talents))
        if (const auto* row = arenaTables().GetChampionshipTalent(talent))
            m_gear[Talents].push_back({row->Talent, row->LimitNum, uint32_t(row->TalentText1),
                                       uint32_t(row->TalentText2), iconOfTalent(row->Talent)});
    for (uint16_t inscription : playerChampionship->pool(Model::Inscriptions))
        if (const auto* row = arenaTables().GetChampionshipPosy(inscription))
            m_gear[Inscriptions].push_back({row->ID, row->LimitNum, uint32_t(row->EquipmentText1),
                                            uint32_t(row->EquipmentText2), iconOfInscription(*row)});
}

size_t HeroChampionshipEditFrame::room() const {
    const ChampionshipMap* season = playerChampionship->ground();
    return std::min<size_t>(season ? season->HeroNum : 0, T_ChampionshipTeamInfo().entries.size());
}

// Whoever the season doesn't know, or has no place for, stays away.
void HeroChampionshipEditFrame::loadTeam() {
    const T_ChampionshipTeamInfo saved = CHeroTeamMgr::Instance()->GetHeroChampionshipEdit();
    const auto offers = [this](List list, int id) {
        return !id || std::any_of(m_gear[list].begin(), m_gear[list].end(),
                                  [id](const Gear& gear) { return gear.id == id; });
    };
    const size_t count = std::min<size_t>(size_t(std::max(saved.count, 0)), saved.entries.size());
    for (size_t i = 0; i < count && m_team.size() < room(); ++i) {
        const auto [cell, hero, talent, inscription] = saved.entries[i];
        const auto fighter = std::find_if(m_fighters.begin(), m_fighters.end(),
                                          [id = hero](const Fighter& f) { return f.kind.HeroId == id; });
        if (fighter == m_fighters.end() || fighter->cell != Nowhere || !squareOf(cell) ||
            onCell(cell) != Nobody || !offers(Talents, talent) || !offers(Inscriptions, inscription))
            continue;
        fighter->gear = {0, talent, inscription};
        join(int(fighter - m_fighters.begin()), cell);
    }
}

void HeroChampionshipEditFrame::SaveTeam() {
    if (m_team.size() > room()) return;
    if (m_team.empty()) return say(TextEmpty);
    T_ChampionshipTeamInfo team;
    for (int i : m_team) {
        const Fighter& fighter = m_fighters[size_t(i)];
        team.entries[size_t(team.count++)] = {fighter.cell, fighter.kind.HeroId, fighter.gear[Talents],
                                              fighter.gear[Inscriptions]};
    }
    CHeroTeamMgr::Instance()->SaveHeroChampionshipEdit(team);
}

bool HeroChampionshipEditFrame::isChanged() const {
    const T_ChampionshipTeamInfo& saved = CHeroTeamMgr::Instance()->GetHeroChampionshipEdit();
    if (saved.count != int32_t(m_team.size())) return true;
    return !std::all_of(m_team.begin(), m_team.end(), [&](int i) {
        const Fighter& fighter = m_fighters[size_t(i)];
        const std::array<int32_t, 4> entry{fighter.cell, fighter.kind.HeroId, fighter.gear[Talents],
                                           fighter.gear[Inscriptions]};
        return std::find(saved.entries.begin(), saved.entries.begin() + saved.count, entry) !=
               saved.entries.begin() + saved.count;
    });
}

void HeroChampionshipEditFrame::back() {
    if (m_team.empty()) say(TextEmpty);
    if (!m_team.empty() && isChanged()) return FormationAlertFrame::Instance()->Show(FormationChampionship);
    playerChampionship->ReturnHome();
}

// --- On the ground

int HeroChampionshipEditFrame::onCell(int cell) const {
    const auto there =
        std::find_if(m_team.begin(), m_team.end(), [&](int i) { return m_fighters[size_t(i)].cell == cell; });
    return there == m_team.end() ? Nobody : *there;
}

void HeroChampionshipEditFrame::SendHero(engine::Point, const CellTypeInfo* square) {
    if (!IsShow()) return;
    if (!square) {
        pick(Nobody);
        m_list = Heroes;
        return refresh();
    }
    if (square->camp != Own) return;
    const int there = onCell(square->id), picked = m_picked;
    if (picked == Nobody && there == Nobody) {
        if (m_chosen == Nobody || m_list != Heroes) return;
        if (m_team.contains(m_chosen)) {
            m_chosen = Nobody;
            return refresh();
        }
        if (m_team.size() >= room()) return say(Texts::LineupFull);
        join(m_chosen, square->id);
    } else if (picked == Nobody) {
        pick(there);
    } else if (there != picked) {
        if (there != Nobody) std::swap(m_fighters[size_t(there)].cell, m_fighters[size_t(picked)].cell);
        m_fighters[size_t(picked)].cell = square->id;
        pick(Nobody);
        place(picked);
        if (there != Nobody) place(there);
    }
    touched();
}

void HeroChampionshipEditFrame::join(int i, int cell) {
    m_team.insert(i);
    m_fighters[size_t(i)].cell = cell;
    place(i);
}

void HeroChampionshipEditFrame::leave(int i) {
    Fighter& fighter = m_fighters[size_t(i)];
    if (m_picked == i) pick(Nobody);
    if (m_equipped == i) m_equipped = Nobody;
    m_team.erase(i);
    fighter.cell = Nowhere;
    Hero* figure = std::exchange(fighter.figure, nullptr);
    if (!figure) return;
    if (INode* node = figure->GetNode(); node && ground()) ground()->GetMapLayer()->RemoveNode(node);
    GameObjectManager::Instance()->DestoryObject(figure);
}

void HeroChampionshipEditFrame::place(int i) {
    Fighter& fighter = m_fighters[size_t(i)];
    const CellTypeInfo* square = squareOf(fighter.cell);
    if (!square || !square->marker) return;
    const engine::Point at = square->marker->getPosition();
    if (!fighter.figure) {
        fighter.figure = HeroSpec{.kind = fighter.kind.HeroId,
                                  .id = i + 1,
                                  .level = fighter.kind.Level,
                                  .skillLevel = fighter.kind.SkillLevel,
                                  .protectorLevel = uint8_t(heroCampTables().championshipOfCamps())}
                             .make();
        if (fighter.figure)
            BattleNodes::add(*ground()->GetMapLayer(), *fighter.figure, {at.x, at.y}, FacesThem);
    } else if (INode* node = fighter.figure->GetNode()) {
        ActionPlayer::GetInstance()->SetNodePosiont(node, at.x, at.y, FacesThem);
    }
}

// He jumps, shines and bears a sign.
void HeroChampionshipEditFrame::pick(int i) {
    constexpr int Sign = 2145;
    constexpr float Larger = 1.3f, Seconds = 0.15f;
    unmark();
    m_picked = i;
    if (i == Nobody) return;
    const Hero* figure = m_fighters[size_t(i)].figure;
    INode* node = figure ? figure->GetNode() : nullptr;
    if (!node) return;
    m_marked = node;
    m_markedScale = node->getScale();
    node->run(engine::Sequence::create(engine::ScaleTo::create(Seconds, m_markedScale * Larger),
                                       engine::ScaleTo::create(Seconds, m_markedScale)));
    node->RunFlashing();
    INode* sign = NodeManager::GetInstance()->GetNode(Sign, 1);
    m_marker = sign;
    if (!sign) return;
    node->CustomAddNode(sign, -1, -1);
    sign->PlayWithoutMap();
    sign->Play(0);
}

void HeroChampionshipEditFrame::unmark() {
    if (m_marker) m_marker->remove();
    m_marker = nullptr;
    if (!m_marked) return;
    m_marked->stopActions();
    m_marked->setScale(m_markedScale);
    m_marked->StopFlashing();
    m_marked = nullptr;
}

void HeroChampionshipEditFrame::touched() {
    enable("CanvasCenter.CanvasSave");
    m_list = Heroes;
    m_chosen = Nobody;
    refresh();
}

// --- The lists

void HeroChampionshipEditFrame::RespHeroChampionshipBuyNum() {
    if (IsShow()) refresh();
}

void HeroChampionshipEditFrame::refresh() {
    hideTips();
    if (m_team.empty()) m_list = Heroes;
    showHeroes();
    showGear(Talents);
    showGear(Inscriptions);
    for (List one : {Heroes, Talents, Inscriptions}) list(one)->setVisible(one == m_list);
    showTeam();
    show("CanvasCenter.CanvasClear", m_picked != Nobody);
    std::vector<const Hero*> heroes;
    for (int i : m_team)
        if (const Hero* figure = m_fighters[size_t(i)].figure) heroes.push_back(figure);
    m_guardian.show(heroes, StateChampionship);
}

void HeroChampionshipEditFrame::showHeroes() {
    if (list(Heroes)->Count() != int(m_fighters.size())) list(Heroes)->Build(int(m_fighters.size()));
    const bool full = m_team.size() >= room();
    for (int i = 0; i < int(m_fighters.size()); ++i) {
        const Fighter& fighter = m_fighters[size_t(i)];
        const T_HeroInfo* kind = heroTables().GetHeroInfo(fighter.kind.HeroId);
        auto* item = list(Heroes)->Data(i)->Find<D_Canvas>("CanvasItem");
        const bool locked = playerChampionship->isLocked(Model::Heroes, i), chosen = i == m_chosen;
        item->Show("CanvasAddGrid", locked);
        for (const char* part : {"ImgHero", "ImgBkg", "LabelNum", "Foot"}) item->Show(part, !locked);
        item->Show("ImageSelected", chosen);
        item->Show("ImgInfoCanvas", chosen);
        item->setScale(chosen ? 1.1f : 1.f);
        item->SetText("LabelNum", levelText(fighter.kind.Level));
        const bool spent = full || m_team.contains(i);
        if (kind) {
            item->SetPicture("ImgHero", kind->Icon_s);
            showFolk(item, kind);
        }
        for (const char* part : {"ImgHero", "ImgBkg"}) item->Find<D_Image>(part)->SetGray(spent);
        item->RemoveAllEvent();
        item->Find("ImgInfoCanvas")->RemoveAllEvent();
        onTap(
            item, this, [this, i] { tapEntry(Heroes, i); }, Silent);
        onTap(
            item->Find("ImgInfoCanvas"), this, [this, i] { showHeroTip(i); }, Silent);
    }
}

int HeroChampionshipEditFrame::usesLeft(List list, const Gear& gear) const {
    const auto used = std::count_if(m_team.begin(), m_team.end(),
                                    [&](int i) { return m_fighters[size_t(i)].gear[list] == gear.id; });
    return std::max(gear.limit - int(used), 0);
}

void HeroChampionshipEditFrame::showGear(List of) {
    const std::vector<Gear>& all = m_gear[of];
    if (list(of)->Count() != int(all.size())) list(of)->Build(int(all.size()));
    for (int i = 0; i < int(all.size()); ++i) {
        auto* item = list(of)->Data(i)->Find<D_Canvas>("CanvasItem");
        const bool locked = playerChampionship->isLocked(Model::Pool(of), i);
        const int left = usesLeft(of, all[size_t(i)]);
        item->SetPicture("Icon", locked ? emptyIcons[of] : all[size_t(i)].icon);
        item->Find<D_Image>("Icon")->SetGray(!locked && !left);
        item->Show("CanvasAddGrid", locked);
        item->SetText("LabelNum", locked ? "" : timesText(left));
        item->Find<D_Label>("LabelNum")->SetColor(left ? White : Red);
        item->RemoveAllEvent();
        onTap(
            item, this, [=, this] { tapEntry(of, i); }, Silent);
    }
}

void HeroChampionshipEditFrame::tapEntry(List of, int entry) {
    hideTips();
    const size_t count = of == Heroes ? m_fighters.size() : m_gear[of].size();
    if (entry < 0 || size_t(entry) >= count) return;
    if (of != Heroes) return give(of, entry);
    if (playerChampionship->isLocked(Model::Heroes, entry)) return buy(of);
    if (m_team.size() >= room()) return say(Texts::LineupFull);
    pick(Nobody);
    m_chosen = entry;
    refresh();
}

void HeroChampionshipEditFrame::give(List of, int entry) {
    if (m_equipped == Nobody) return;
    if (playerChampionship->isLocked(Model::Pool(of), entry)) return buy(of);
    const Gear& gear = m_gear[of][size_t(entry)];
    const bool isThere = usesLeft(of, gear) > 0;
    if (isThere) {
        m_fighters[size_t(m_equipped)].gear[of] = gear.id;
        // Who isn't on the ground gives up what nobody else may have.
        if (!usesLeft(of, gear))
            for (int i = 0; i < int(m_fighters.size()); ++i)
                if (int& held = m_fighters[size_t(i)].gear[of]; held == gear.id && !m_team.contains(i))
                    held = 0;
        enable("CanvasCenter.CanvasSave");
        refresh();
    } else {
        say(of == Talents ? TextTalentUsed : TextInscriptionUsed);
    }
    showGearTip(gear, list(of)->Data(entry));
}

void HeroChampionshipEditFrame::buy(List list) {
    PayAlertFrame::Instance()->DoPay(PayCredits, Model::unlockPrice(Model::Pool(list)), PayChampionshipEdits,
                                     {list + 1}, this);
}

// --- The line-up at the right

void HeroChampionshipEditFrame::showTeam() {
    auto* team = get<D_ListBox>("CanvasRight.ListBoxTeam");
    if (team->Count() != int(room())) team->Build(int(room()));
    show("CanvasRight", !m_team.empty());
    auto next = m_team.begin();
    for (int place = 0; place < team->Count(); ++place) {
        auto* item = team->Data(place)->Find<D_Canvas>("CanvasItem");
        const int i = next == m_team.end() ? Nobody : *next++;
        for (const char* part : {"CanvasHero", "CanvasTalent", "CanvasPosy"}) item->Show(part, i != Nobody);
        if (i == Nobody) continue;
        const Fighter& fighter = m_fighters[size_t(i)];
        if (const T_HeroInfo* kind = heroTables().GetHeroInfo(fighter.kind.HeroId)) {
            item->SetPicture("CanvasHero.Icon", kind->Icon_s);
            showFolk(item->Find<D_Canvas>("CanvasHero"), kind);
        }
        const std::pair<List, const char*> slots[] = {{Talents, "CanvasTalent"},
                                                      {Inscriptions, "CanvasPosy"}};
        for (auto [of, slot] : slots) {
            auto* canvas = item->Find<D_Canvas>(slot);
            const auto gear = std::find_if(m_gear[of].begin(), m_gear[of].end(),
                                           [&, of = of](const Gear& g) { return g.id == fighter.gear[of]; });
            canvas->SetPicture("Icon", gear == m_gear[of].end() ? emptyIcons[of] : gear->icon);
            canvas->Show("ImgSelected", m_list == of && m_equipped == i);
            canvas->RemoveAllEvent();
            onTap(
                canvas, this, [=, this, of = of] { equip(of, place); }, Silent);
        }
    }
}

void HeroChampionshipEditFrame::equip(List with, int place) {
    if (place < 0 || size_t(place) >= m_team.size()) return;
    m_equipped = *std::next(m_team.begin(), place);
    m_list = with;
    refresh();
    say(with == Talents ? TextChooseTalent : TextChooseInscription);
}

// --- What things are

void HeroChampionshipEditFrame::hideTips() {
    show("CanvasPopTip", false);
    show("CanvasPopHeroTip", false);
}

void HeroChampionshipEditFrame::showHeroTip(int entry) {
    const T_ChampionshipHero& fighter = m_fighters[size_t(entry)].kind;
    const T_HeroInfo* kind = heroTables().GetHeroInfo(fighter.HeroId);
    const T_SkillInfo* skill =
        kind ? skillTables().GetSkillInfo(uint16_t(kind->Skill1), fighter.SkillLevel) : nullptr;
    if (!skill) return;
    auto* tips = get<D_Canvas>("CanvasPopHeroTip");
    tips->setVisible(true);
    for (const char* size : {"CanvasSmallTip.", "CanvasBigTip."}) {
        tips->SetText(std::string(size) + "Title", uint32_t(kind->NameID));
        tips->SetText(std::string(size) + "Label", uint32_t(skill->TextId));
    }
    auto* label = tips->Find<D_Label>("CanvasSmallTip.Label");
    const bool isLong = label->getFontContentSize().height > label->getContentSize().height;
    tips->Show("CanvasSmallTip", !isLong);
    tips->Show("CanvasBigTip", isLong);
}

void HeroChampionshipEditFrame::showGearTip(const Gear& gear, D_Control* over) {
    auto* tip = get<D_Canvas>("CanvasPopTip");
    tip->SetText("Title", gear.title);
    tip->SetText("Label", gear.text);
    tip->setVisible(true);
    const engine::Node* in = tip->getParent();
    if (!in) return;  // a stand-in
    const float middle =
        in->toLocal(over->toWorld({float(over->Width()) / 2, 0})).x - float(tip->Width()) / 2;
    const float left = float(D_UI::Instance()->GetScreenOffsetL()),
                right =
                    in->getContentSize().width - float(D_UI::Instance()->GetScreenOffsetR() + tip->Width());
    tip->setPositionX(std::clamp(middle, left, std::max(right, left)));
}
