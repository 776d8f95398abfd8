#include "Classes/UI/Dungeons/DungenMainFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr uint16_t ClosedForNow = 26, WithMoon = 23;  // ids of valleys
constexpr int BoxGlow = 146;
enum : uint32_t {
    TextFogRoad = 34013,
    TextAboutFogRoad = 34014,
    TextAboutHard = 34373,
    TextHard = 34374,
    TextHardest = 34531,
    TextAboutHardest = 34532,
    TextStars = 34880,
    TextVideo = 38902
};
struct TabTexts {
    uint32_t tab, title, tip;
};
constexpr TabTexts tabTexts[] = {{Texts::Normal, TextFogRoad, TextAboutFogRoad},
                                 {TextHard, TextHard, TextAboutHard},
                                 {TextHardest, TextHardest, TextAboutHardest}};
// The pictures of closed doors, one for each tab.
constexpr const char* closedDoors[] = {"icon/dunge/0.png", "icon/dunge/0_0.png", "icon/dunge/000.png"};

std::string box(int level, bool open) {
    return formatText(open ? "ui/res/dunge/box%d_open.png" : "ui/res/domain/box%d.png",
                      level < int(std::size(closedDoors)) ? level + 1 : 1);
}

// Makes a gift swell a few times, less each time.
void pulseGift(D_Control* control) {
    control->stopActions();
    control->setScale(1);
    control->setAnchor({0.5f, 0.3f});
    std::vector<FiniteAction*> swings;
    float more = 12;
    for (int i = 0; i < 4; ++i, more *= 0.6f) {
        const float tall = 1 + more / 100, wide = 1 + more / 200;
        for (Point scale : {Point{1 / tall, tall}, {1, 1}, {wide, 1 / wide}, {1, 1}})
            swings.push_back(ScaleTo::create(0.03f, scale.x, scale.y));
    }
    control->run(Sequence::create(swings));
}

}  // namespace

void DungenMainFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"});
    m_tabs.onChoose([this](int tab) { _changeTab(tab); });
    find(m_doors, "CanvasMain.ListBoxDungen");
    find(m_gifts, "RewardPopCanvs.ListBoxReward");
    m_map.attach(get<D_Canvas>("CanvasSub"));
    m_map.onTap([this](uint16_t dungeon) {
        if (dungeon == m_map.chosen()) return _doAttack();
        _selectDungen(dungeon);
        StepManager::Instance()->checkStep(true);
    });

    onClick("BackImg", [this] { _changeTab(valley() ? int(valley()->Group) : int(DungeonsNormal)); });
    onClick("CanvasMain.CanvasTop", [this] { addAttempts(false); });
    onClick("CanvasMain.CanvasTop.ImgAdd", [this] { addAttempts(false); });
    onClick("CanvasSub.ButtomCanvas.CanvasAttack", [this] { _doAttack(); });
    onClick("CanvasSub.ButtomCanvas.CanvasClean", [this] { _cleanClick(); });
    onClick("CanvasSub.CanvasVideo", [this] {
        ResetTapJoyStatus();
        MyReqTapJoyPlacementVideoOffer();
    });
    onClick("CanvasSub.RewardCanvas", [this] {
        if (playerDungeons->dueReward(m_group) == Dungeons::NoReward) return _showPopUI();
        takeReward(m_group, get("CanvasSub.RewardCanvas"));
    });
    onClick("CanvasShade.ShadeBg", [this] { _closePopUI(); });
    constexpr int starsOfRoad = 13;  // has an explanation, as resources have
    constexpr std::pair<const char*, int> resources[] = {
        {"CanvasMain.StarCanvas.ImgStar_1", starsOfRoad},
        {"CanvasSub.ButtomCanvas.MoneyCanvas.ImagePro", Resource::Coins},
        {"CanvasSub.ButtomCanvas.CrystalCanvas.ImagePro", Resource::Dew},
        {"CanvasSub.ButtomCanvas.CashCanvas.ImagePro", Resource::Ribbons},
        {"CanvasSub.ButtomCanvas.HeroClipCanvas.ImagePro", Resource::Keepsakes},
    };
    for (auto [icon, kind] : resources) {
        get(icon)->setTag(kind);
        onClick(icon, &DungenMainFrame::_IconClick);
    }
    ResetTapJoyStatus();
}

void DungenMainFrame::_setText() {
    FormBase::_setText();
    for (int tab = 0; tab < m_tabs.count(); ++tab) m_tabs.setText(tab, tabTexts[tab].tab);
    setText("CanvasSub.ButtomCanvas.CanvasAttack.Label", Texts::Attack);
    setText("CanvasSub.ButtomCanvas.CanvasClean.Label", Texts::Sweep);
    setText("CanvasSub.CanvasVideo.Label", TextVideo);
    setText("RewardPopCanvs.LabeRank", TextStars);
    setText("RewardPopCanvs.LabeReward", Texts::WhatYouWin);
}

// --- Opening the screen

void DungenMainFrame::resetForNewUser() {
    const int64_t user = GetMainPlayer()->GetUserId();
    if (m_user == user) return;
    m_user = user;
    m_tab = DungeonsNormal;
    m_group = 0;
    if (layout()) m_map.clear();
}

void DungenMainFrame::_initData() {
    FormBase::_initData();
    SetEnabled(true);
    resetForNewUser();
    _changeTab(m_tab);
    _updateAttempts();
}

void DungenMainFrame::ShowDungeon(E_DungenGroupTab tab) {
    resetForNewUser();
    m_tab = tab;
    IsShow() ? _initData() : Show();
}

void DungenMainFrame::ShowFor(const ScreenTarget& target) { ShowDungeon(E_DungenGroupTab(target.tab)); }

void DungenMainFrame::ShowSubByGroupId(int group) {
    m_group = uint16_t(group);
    _changeTab(DungeonsOfGroup);
    StepManager::Instance()->checkStep(true);
}

void DungenMainFrame::ShowFrame() {
    if (!layout()) return;  // never opened
    FormBase::ShowFrame();
    GameFrame::Instance()->ShowFrame();
    if (m_tab != DungeonsOfGroup) return _updateDungenMainList();
    const uint16_t chosen = m_map.chosen();
    _showSubDungen();
    _selectDungen(chosen);
}

// --- The list of valleys, or one valley

const T_DungenGroup* DungenMainFrame::valley() const { return dungeonTables().GetDungenGroup(m_group); }

void DungenMainFrame::_changeTab(int tab) {
    _closePopUI();
    if (tab < DungeonsNormal || tab > DungeonsOfGroup) return;
    if (tab == DungeonsOfGroup && !valley()) tab = DungeonsNormal;
    m_tab = tab;
    if (tab != DungeonsOfGroup) {
        m_tabs.select(tab);
        _initDungenMainList();
        _updateDungenMainList();
    }
    _showTab(tab != DungeonsOfGroup);
}

void DungenMainFrame::_showTab(bool valleys) {
    show("CanvasMain", valleys);
    for (int tab = 0; tab < m_tabs.count(); ++tab) m_tabs.show(tab, valleys);
    show("CanvasSub", !valleys);
    show("BackImg", !valleys);
    _updateTitle();
    if (!valleys) _showSubDungen();
    D_Control* video = get("CanvasSub.CanvasVideo");
    video->setVisible(!valleys && valley()->Group != DungeonsNormal && video->getTag() == 1);
}

void DungenMainFrame::_updateTitle() {
    const bool valleys = m_tab != DungeonsOfGroup;
    for (const char* part : {"CanvasMain.LabelDungen", "CanvasMain.LabelDungenNum"}) show(part, valleys);
    show("TitleLabel", !valleys);
    show("TitleBkgCanvs", !valleys);
    setText("CanvasMain.StarCanvas.LabelNum", std::to_string(playerDungeons->GetDungensStarSum()));
    if (valleys) {
        setText("CanvasMain.LabelDungen", tabTexts[m_tab].title);
        setText("CanvasMain.CanvasTip.LabelTip", tabTexts[m_tab].tip);
        setText("CanvasMain.LabelDungenNum",
                formatText("(%d/%d)", playerDungeons->GetPassDungensNumAll(m_tab),
                           dungeonTables().GetDungensSum(m_tab)));
        placeBehind(get("CanvasMain.LabelDungen"), get("CanvasMain.LabelDungenNum"), 10);
    } else {
        SetTitle(nameAndCount(valley()->GetName(), playerDungeons->GetPassDungensNum(m_group),
                              int64_t(valley()->stages.size())));
    }
}

// --- Attempts

void DungenMainFrame::_updateAttempts() {
    const int left = GetMainPlayer()->GetEctypeNum();
    const bool full = left >= Dungeons::mostAttempts();
    setText("CanvasMain.CanvasTop.LabelNum", std::to_string(left));
    setText("CanvasMain.CanvasTop.LabelTime",
            full ? GetTextInfo(Texts::Rested)
                 : FormateTime(int64_t(GetMainPlayer()->GetEctypeRefreshTime()), FormateSeconds));
    show("CanvasMain.CanvasTop.ImgAdd", !full && left == 0);
    get("CanvasMain.CanvasTop")->SetTouchEnable(!full && left == 0);
}

// Offers more attempts, for a ticket or for sparks.
void DungenMainFrame::addAttempts(bool leaves) {
    if (GetMainPlayer()->GetEctypeNum() > 0) return;
    if (playerItemUse->CanUseItem(SweepTicket))
        return ItemUsePopFrame::Instance()->UseItem(UseForDungeons, SweepTicket);
    if (leaves) Close();
    FunctionHelp::WantToDo(HelpDungeon, this);
}

// --- The list of valleys

void DungenMainFrame::_initDungenMainList() {
    std::vector<const T_DungenGroup*> valleys;
    dungeonTables().GetDungenNum();  // reads the table
    for (const auto& [id, group] : dungeonTables().dungeonGroups())
        if (group->Group == m_tab) valleys.push_back(group);
    m_boxes.clear();
    m_doors->Build(int(valleys.size()));
    for (int i = 0; i < m_doors->Count(); ++i) {
        const T_DungenGroup& group = *valleys[size_t(i)];
        const uint16_t id = group.KindID;
        auto* door = m_doors->Data(i)->Find<D_Canvas>("CanvasItem");
        door->setTag(id);
        door->SetText("LabelName", group.GetName());
        door->SetText("NotOpen", Texts::MoreToCome);
        door->Show("BattleNumCanvas", m_tab == DungeonsNormal);
        door->Show("EliteNumCanvas", m_tab != DungeonsNormal);
        door->Show("WoodDoor", m_tab == DungeonsNormal);
        door->Show("StoneDoor", m_tab != DungeonsNormal);
        door->Show("StoneDoor.AddImgBkg1", m_tab == DungeonsHard);
        door->Show("StoneDoor.AddImgBkg2", false);
        door->RemoveAllEvent();
        onTap(door, this, [this, id] { ShowSubByGroupId(id); });
        D_Control* gift = door->Find("RewardCanvas");
        gift->setTag(id);
        gift->RemoveAllEvent();
        onTap(gift, this, [this, id, gift] { takeReward(id, gift); });
    }
}

void DungenMainFrame::_updateDungenMainList() {
    for (int i = 0; i < m_doors->Count(); ++i) {
        auto* door = m_doors->Data(i)->Find<D_Canvas>("CanvasItem");
        if (const T_DungenGroup* group = dungeonTables().GetDungenGroup(uint16_t(door->getTag())))
            showDoor(door, *group);
    }
}

void DungenMainFrame::showDoor(D_Canvas* door, const T_DungenGroup& group) {
    const bool normal = m_tab == DungeonsNormal;
    const bool open = group.KindID != ClosedForNow && playerDungeons->IsUnLockDungens(group.KindID);
    const std::string kind = normal ? "WoodDoor" : "StoneDoor",
                      counter = normal ? "BattleNumCanvas" : "EliteNumCanvas";
    door->Show("NotOpen", group.KindID == ClosedForNow);
    door->SetTouchEnable(open);
    door->SetPicture(kind + ".ImgBkg", open ? group.Icon : closedDoors[m_tab]);
    door->Show(counter, open);
    door->Show("StarCanvas", open);
    door->Find<D_Label>("LabelName")->SetColor(open ? Color3{83, 215, 231} : Color3{107, 114, 127});
    if (group.KindID == WithMoon) door->Show("StoneDoor.AddImgBkg2", open);
    const int due = open ? playerDungeons->dueReward(group.KindID) : Dungeons::NoReward;
    door->Show("RewardCanvas", due != Dungeons::NoReward);
    if (!open) return;
    const Dungeons::Stars stars = playerDungeons->GetGroupDungensStar(group.KindID);
    door->SetText(counter + ".LabelNum", formatText("%d/", playerDungeons->GetPassDungensNum(group.KindID)));
    door->SetText(counter + ".LabelMaxNum", std::to_string(group.stages.size()));
    door->SetText("StarCanvas.LabelNum", formatText("%d/%d", stars.won, stars.most));
    if (due == Dungeons::NoReward) return m_boxes[group.KindID].stop();
    door->SetPicture("RewardCanvas.ImgBox", box(due, false));
    m_boxes[group.KindID].play(BoxGlow, door->Find("RewardCanvas"));
}

void DungenMainFrame::takeReward(uint16_t group, D_Control* control) {
    control->setVisible(false);
    if (playerDungeons->dueReward(group) != Dungeons::NoReward && RequestEctypeReward(group)) m_takes.take();
}

// --- One valley

void DungenMainFrame::_showSubDungen() {
    if (!valley() || !m_map.show(*valley())) return;
    _selectDungen(0);
    const size_t kind = valley()->Group;
    setText("CanvasSub.LabelTip", kind < std::size(tabTexts) ? GetTextInfo(tabTexts[kind].tip) : "");
    _updateTitle();
    _updateSubReward();
}

void DungenMainFrame::_selectDungen(uint16_t id) {
    m_map.choose(id);
    const T_DungenInfo* dungeon = id ? dungeonTables().GetDungenInfo(id) : nullptr;
    show("CanvasSub.ButtomCanvas", dungeon);
    show("CanvasSub.LabelTip", !dungeon);
    if (!dungeon) return;
    const std::string bar = "CanvasSub.ButtomCanvas.";
    setText(bar + "MoneyCanvas.LabelNum", amountText(dungeon->Gold));
    setText(bar + "CrystalCanvas.LabelNum", amountText(dungeon->Crystal));
    setText(bar + "CashCanvas.LabelNum", amountText(dungeon->Honor));
    setText(bar + "HeroClipCanvas.LabelNum", formatText("0 - %d", dungeon->HeroChip));
    show(bar + "HeroClipCanvas", dungeon->HeroChip > 0);
    const bool sweeps = playerDungeons->GetDungensStar(id) == Dungeons::MostStars;
    show(bar + "CanvasClean", sweeps);
    if (sweeps) showSweepPrice(*dungeon);
}

void DungenMainFrame::showSweepPrice(const T_DungenInfo& dungeon) {
    const int32_t price = Dungeons::sweepPrice(dungeon);
    auto* label = get<D_Label>("CanvasSub.ButtomCanvas.CanvasClean.NumLabel");
    label->SetText(amountText(price));
    label->SetColor(GetMainPlayer()->GetMoney() < price ? Red : White);
}

void DungenMainFrame::_doAttack() {
    const uint16_t dungeon = m_map.chosen();
    if (!GetMainPlayer()->GetEctypeNum()) return addAttempts(true);
    ReviveHeroFrame::Instance()->CheckRevive(this,
                                             [this, dungeon](bool revives) { setOut(dungeon, revives); });
}

void DungenMainFrame::setOut(uint16_t dungeon, bool revives) {
    if (!GetMainPlayer()->CheckBattle() && !revives) return say(Texts::NoFighters);
    AttackDungen(dungeon, revives);
    offerVideo(dungeon);
}

void DungenMainFrame::_cleanClick() {
    const T_DungenInfo* dungeon = dungeonTables().GetDungenInfo(m_map.chosen());
    if (!dungeon || playerDungeons->GetDungensStar(dungeon->ID) != Dungeons::MostStars) return;
    if (!GetMainPlayer()->GetEctypeNum()) return addAttempts(true);
    if (GetMainPlayer()->GetMoney() < Dungeons::sweepPrice(*dungeon)) return say(Texts::NotWithSparks);
    CleanHeroSetting::Instance()->Show(SweepsDungeon, dungeon->ID);
}

// Sometimes offers a video after a hard stage, if an advertiser pays for it.
void DungenMainFrame::offerVideo(uint16_t id) {
    D_Control* video = get("CanvasSub.CanvasVideo");
    const T_DungenInfo* dungeon = dungeonTables().GetDungenInfo(id);
    if (video->getTag() == 1 || !dungeon || dungeon->Type < 2 || !IsTapJoyPlacementContentVideoOfferOpen())
        return;
    if (randomBetweenInt(100, 0) % 2 == 0) return;
    video->setTag(1);
    video->setVisible(true);
}

void DungenMainFrame::ResetTapJoyStatus() {
    if (!layout()) return;
    get("CanvasSub.CanvasVideo")->setTag(0);
    show("CanvasSub.CanvasVideo", false);
}

// --- Gifts for stars

void DungenMainFrame::_updateSubReward() {
    m_box.stop();
    show("CanvasSub.RewardCanvas");
    setText("CanvasSub.RewardCanvas.LabelNum",
            std::to_string(playerDungeons->GetGroupDungensStar(m_group).won));
    const int levels = int(valley()->starRewards.size());
    const int taken = playerDungeons->GetEctypeRewardIndex(m_group), due = playerDungeons->dueReward(m_group);
    const bool all = taken >= levels - 1;
    auto* picture = get<D_Image>("CanvasSub.RewardCanvas.ImgBox");
    picture->SetImage(all ? box(levels - 1, true) : box(due == Dungeons::NoReward ? taken + 1 : due, false));
    picture->SetGray(due == Dungeons::NoReward);
    if (due != Dungeons::NoReward) m_box.play(BoxGlow, picture);
}

void DungenMainFrame::_showPopUI() {
    D_Control* pop = get("RewardPopCanvs");
    if (pop->isVisible() || !valley() || valley()->starRewards.empty()) return;
    m_map.enable(false);
    auto* shade = get<D_Canvas>("CanvasShade");
    const Size window = Director::winSize();
    shade->setContentSize(window);
    shade->setPosition((layout()->GetRoot()->getContentSize().width - window.width) / 2,
                       (layout()->GetRoot()->getContentSize().height - window.height) / 2);
    shade->Find("ShadeBg")->setContentSize(window);
    shade->setVisible(true);
    pop->setVisible(true);
    playBounce(pop);
    const std::vector<T_EctypeStarReward>& gifts = valley()->starRewards;
    m_gifts->Build(int(gifts.size()));
    for (int i = 0; i < m_gifts->Count(); ++i)
        showGift(m_gifts->Data(i)->Find<D_Canvas>("CanvasItem"), gifts[size_t(i)], i);
}

void DungenMainFrame::showGift(D_Canvas* row, const T_EctypeStarReward& gift, int index) {
    constexpr const char* pictures[] = {"ui/res/hero_clip.png", "ui/res/main/main_honor.png",
                                        "ui/res/cash_cangray.png"};
    row->Show("CanvasBkg", index % 2 == 0);
    row->SetPicture("BoxCanvas.ImgBox", box(index, index <= playerDungeons->GetEctypeRewardIndex(m_group)));
    row->SetText("BoxCanvas.LabelNum", std::to_string(gift.stars));
    for (size_t i = 0; i < 3; ++i) {
        auto* cell = row->Find<D_Canvas>(formatText("RewardCanvas%d", int(i)));
        cell->setVisible(i < gift.items.size());
        if (i >= gift.items.size()) continue;
        cell->SetText("LabelNum", timesText(gift.items[i].count));
        const uint16_t kind = gift.items[i].id;
        if (kind < std::size(pictures))
            cell->SetPicture("ImgIcon", pictures[kind]);
        else
            cell->Find<D_Image>("ImgIcon")->ClearImage();
    }
}

void DungenMainFrame::_closePopUI() {
    show("CanvasShade", false);
    show("RewardPopCanvs", false);
    m_map.enable(true);
}

// --- Time

void DungenMainFrame::Update(float seconds) {
    if (!IsShow()) return;
    _updateAttempts();
    animateGift(seconds);
}

// Every few seconds, moves one of the visible gifts that the player can take.
void DungenMainFrame::animateGift(float seconds) {
    if ((m_nextGiftAnimation -= seconds) > 0) return;
    m_nextGiftAnimation = float(3 + randomInt() % 4);
    std::vector<D_Control*> waiting;
    const auto add = [&](D_Control* gift, uint16_t group) {
        if (gift->isVisible() && playerDungeons->dueReward(group) != Dungeons::NoReward)
            waiting.push_back(gift);
    };
    if (m_tab == DungeonsOfGroup) {
        add(get("CanvasSub.RewardCanvas"), m_group);
    } else if (m_doors->Count()) {
        const float width = m_doors->Data(0)->getContentSize().width;
        const int first = std::max(int(-m_doors->GetViewOffset().x / width), 0);
        const int last = std::min(first + int(m_doors->getContentSize().width / width), m_doors->Count() - 1);
        for (int i = first; i <= last; ++i) {
            D_Control* gift = m_doors->Data(i)->Find("CanvasItem.RewardCanvas");
            add(gift, uint16_t(gift->getTag()));
        }
    }
    if (!waiting.empty()) pulseGift(waiting[size_t(m_nextGiftAnimation) % waiting.size()]);
}
