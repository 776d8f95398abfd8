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
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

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
// By `E_DungenGroupTab`. The player reads "Hard" on `DungeonsElite`, and "Hardest" on `DungeonsHard`.
constexpr TabTexts tabTexts[] = {
    {.tab = Texts::Normal, .title = TextFogRoad, .tip = TextAboutFogRoad},
    {.tab = TextHard, .title = TextHard, .tip = TextAboutHard},
    {.tab = TextHardest, .title = TextHardest, .tip = TextAboutHardest},
};
static_assert(std::size(tabTexts) == DungeonsHard + 1);

// Lets the running guide check whether the player has done what its step asks for.
void checkGuide() {
    constexpr bool mayLookAtQueue = true;
    StepManager::Instance()->checkStep(mayLookAtQueue);
}

// Lets a gift get taller and wider in turns, less each time.
void pulseGift(D_Control* control) {
    control->stopActions();
    control->setScale(1);
    control->setAnchor({0.5f, 0.3f});
    constexpr int pulses = 4;
    constexpr float seconds = 0.03f;  // for each change
    std::vector<FiniteAction*> changes;
    float percent = 12;
    for (int i = 0; i < pulses; ++i, percent *= 0.6f) {
        const float tall = 1 + percent / 100, wide = 1 + percent / 200;
        for (Point scale : {Point{1 / tall, tall}, {1, 1}, {wide, 1 / wide}, {1, 1}})
            changes.push_back(ScaleTo::create(seconds, scale.x, scale.y));
    }
    control->run(Sequence::create(changes));
}

}  // namespace

void DungenMainFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"});
    m_tabs.onChoose([this](int tab) { showDoors(tab); });
    m_doors.attach(get<D_ListBox>("CanvasMain.ListBoxDungen"));
    m_doors.onOpen([this](uint16_t valley) { ShowSubByGroupId(valley); });
    m_doors.onGift([this](uint16_t valley, D_Control* gift) { takeReward(valley, gift); });
    m_gifts.attach(this);
    m_map.attach(get<D_Canvas>("CanvasSub"));
    m_map.onTap([this](uint16_t dungeon) {
        if (dungeon == m_map.chosen()) return _doAttack();
        _selectDungen(dungeon);
        checkGuide();
    });

    onClick("BackImg", [this] { showDoors(valley() ? int(valley()->Group) : int(DungeonsNormal)); });
    onClick("CanvasMain.CanvasTop", [this] { addAttempts(StaysOpen); });
    onClick("CanvasMain.CanvasTop.ImgAdd", [this] { addAttempts(StaysOpen); });
    onClick("CanvasSub.ButtomCanvas.CanvasAttack", [this] { _doAttack(); });
    onClick("CanvasSub.ButtomCanvas.CanvasClean", [this] { _cleanClick(); });
    onClick("CanvasSub.CanvasVideo", [this] {
        ResetTapJoyStatus();
        MyReqTapJoyPlacementVideoOffer();
    });
    onClick("CanvasSub.RewardCanvas", [this] {
        if (playerDungeons->dueReward(m_valley) == Dungeons::NoReward) return m_gifts.showAll(*valley());
        takeReward(m_valley, get("CanvasSub.RewardCanvas"));
    });
    explainIcons();
    ResetTapJoyStatus();
}

// A tap on an icon explains the resource. Stars have an explanation, too.
void DungenMainFrame::explainIcons() {
    constexpr int starsOfRoad = 13;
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
    m_valley = 0;
    if (layout()) m_map.clear();
}

void DungenMainFrame::_initData() {
    FormBase::_initData();
    SetEnabled(true);
    resetForNewUser();
    if (m_valley)
        showPage();
    else
        showDoors(m_tab);
    _updateAttempts();
}

void DungenMainFrame::ShowDungeon(E_DungenGroupTab tab) {
    resetForNewUser();
    m_tab = tab;
    m_valley = 0;
    openOrUpdate();
}

void DungenMainFrame::ShowFor(const ScreenTarget& target) { ShowDungeon(E_DungenGroupTab(target.tab)); }

void DungenMainFrame::ShowSubByGroupId(int group) {
    m_valley = uint16_t(group);
    if (valley())
        showPage();
    else
        showDoors(DungeonsNormal);
    checkGuide();
}

void DungenMainFrame::ShowFrame() {
    if (!layout()) return;  // never opened
    FormBase::ShowFrame();
    GameFrame::Instance()->ShowFrame();
    if (!m_valley) return m_doors.refresh();
    const uint16_t chosen = m_map.chosen();
    _showSubDungen();
    _selectDungen(chosen);
}

// --- The doors, or one valley

const T_DungenGroup* DungenMainFrame::valley() const {
    return m_valley ? dungeonTables().GetDungenGroup(m_valley) : nullptr;
}

void DungenMainFrame::showDoors(int tab) {
    m_tab = tab;
    m_valley = 0;
    m_tabs.select(tab);
    m_doors.show(tab);
    showPage();
}

void DungenMainFrame::showPage() {
    m_gifts.hideAll();
    const T_DungenGroup* open = valley();
    show("CanvasMain", !open);
    for (int tab = 0; tab < m_tabs.count(); ++tab) m_tabs.show(tab, !open);
    show("CanvasSub", open);
    show("BackImg", open);
    _updateTitle();
    if (open) _showSubDungen();
    show("CanvasSub.CanvasVideo", open && open->Group != DungeonsNormal && m_offersVideo);
}

void DungenMainFrame::_updateTitle() {
    const bool showsDoors = !m_valley;
    for (const char* part : {"CanvasMain.LabelDungen", "CanvasMain.LabelDungenNum"}) show(part, showsDoors);
    for (const char* part : {"TitleLabel", "TitleBkgCanvs"}) show(part, !showsDoors);
    setText("CanvasMain.StarCanvas.LabelNum", std::to_string(playerDungeons->GetDungensStarSum()));
    if (showsDoors) {
        constexpr float gap = 10;
        setText("CanvasMain.LabelDungen", tabTexts[m_tab].title);
        setText("CanvasMain.CanvasTip.LabelTip", tabTexts[m_tab].tip);
        setText("CanvasMain.LabelDungenNum",
                formatText("(%d/%d)", playerDungeons->GetPassDungensNumAll(m_tab),
                           dungeonTables().GetDungensSum(m_tab)));
        placeBehind(get("CanvasMain.LabelDungen"), get("CanvasMain.LabelDungenNum"), gap);
    } else {
        SetTitle(nameAndCount(valley()->GetName(), playerDungeons->GetPassDungensNum(m_valley),
                              int64_t(valley()->stages.size())));
    }
}

// --- Attempts

void DungenMainFrame::_updateAttempts() {
    const int left = GetMainPlayer()->GetEctypeNum();
    const bool isFull = left >= Dungeons::mostAttempts();
    setText("CanvasMain.CanvasTop.LabelNum", std::to_string(left));
    setText("CanvasMain.CanvasTop.LabelTime",
            isFull ? GetTextInfo(Texts::Rested)
                   : FormateTime(int64_t(GetMainPlayer()->GetEctypeRefreshTime()), FormateSeconds));
    const bool canAdd = !isFull && left == 0;
    show("CanvasMain.CanvasTop.ImgAdd", canAdd);
    get("CanvasMain.CanvasTop")->SetTouchEnable(canAdd);
}

// Offers more attempts, for a ticket or for sparks.
void DungenMainFrame::addAttempts(ForPurchase window) {
    if (GetMainPlayer()->GetEctypeNum() > 0) return;
    if (playerItemUse->CanUseItem(SweepTicket))
        return ItemUsePopFrame::Instance()->UseItem(UseForDungeons, SweepTicket);
    if (window == Closes) Close();
    FunctionHelp::WantToDo(HelpDungeon, this);
}

// --- Gifts for stars

void DungenMainFrame::refreshGifts() {
    if (m_valley)
        m_gifts.showNext(*valley());
    else
        m_doors.refresh();
}

void DungenMainFrame::takeReward(uint16_t group, D_Control* gift) {
    gift->setVisible(false);
    if (playerDungeons->dueReward(group) != Dungeons::NoReward && RequestEctypeReward(group))
        m_giftLock.take();
}

// Every few seconds, moves one of the visible gifts that the player can take.
void DungenMainFrame::animateGift(float seconds) {
    m_untilGiftMoves -= seconds;
    if (m_untilGiftMoves > 0) return;
    const int pause = 3 + randomInt() % 4;  // seconds; also decides which gift moves
    m_untilGiftMoves = float(pause);
    std::vector<D_Control*> gifts =
        m_valley ? std::vector{get("CanvasSub.RewardCanvas")} : m_doors.giftsInView();
    std::erase_if(gifts, [](const D_Control* gift) {
        return !gift->isVisible() ||
               playerDungeons->dueReward(uint16_t(gift->getTag())) == Dungeons::NoReward;
    });
    if (!gifts.empty()) pulseGift(gifts[size_t(pause) % gifts.size()]);
}

// --- One valley

void DungenMainFrame::_showSubDungen() {
    if (!valley() || !m_map.show(*valley())) return;
    _selectDungen(NoStage);
    const size_t tab = valley()->Group;
    setText("CanvasSub.LabelTip", tab < std::size(tabTexts) ? GetTextInfo(tabTexts[tab].tip) : "");
    _updateTitle();
    m_gifts.showNext(*valley());
}

void DungenMainFrame::_selectDungen(uint16_t id) {
    m_map.choose(id);
    const T_DungenInfo* dungeon = id == NoStage ? nullptr : dungeonTables().GetDungenInfo(id);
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
    if (!GetMainPlayer()->GetEctypeNum()) return addAttempts(Closes);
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
    if (!GetMainPlayer()->GetEctypeNum()) return addAttempts(Closes);
    if (GetMainPlayer()->GetMoney() < Dungeons::sweepPrice(*dungeon)) return say(Texts::NotWithSparks);
    CleanHeroSetting::Instance()->Show(SweepsDungeon, dungeon->ID);
}

// Called when the player sets out to a stage. After a harder one he is sometimes offered a video, if an
// advertiser pays for it.
void DungenMainFrame::offerVideo(uint16_t id) {
    const T_DungenInfo* dungeon = dungeonTables().GetDungenInfo(id);
    if (m_offersVideo || !dungeon || dungeon->Type < dungeon->Hard ||
        !IsTapJoyPlacementContentVideoOfferOpen())
        return;
    const bool isLucky = randomBetweenInt(100, 0) % 2 != 0;
    if (!isLucky) return;
    m_offersVideo = true;
    show("CanvasSub.CanvasVideo");
}

void DungenMainFrame::ResetTapJoyStatus() {
    if (!layout()) return;
    m_offersVideo = false;
    show("CanvasSub.CanvasVideo", false);
}

// --- Time

void DungenMainFrame::Update(float seconds) {
    if (!IsShow()) return;
    _updateAttempts();
    animateGift(seconds);
}
