#include "Classes/UI/HeroFate/HeroFateHomeFrame.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/HeroFate/HeroFate.h"
#include "Classes/UI/HeroFate/HeroFateMapFrame.h"
#include "Classes/UI/HeroFate/HeroFateUpgradeFrame.h"
#include "Classes/UI/HeroFate/HeroFateViewFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int LogoEffect = 173, OpenScrollEffect = 202, MistEffect = 210, ChestEffects[] = {95, 96};
constexpr int MistyMap = 7;  // the valley with `MistEffect`
// Effect on the map of each valley; 0: none.
constexpr int MapEffects[] = {0, 174, 175, 188, 187, 194, 201, 209, 212, 215, 216, 224, 227, 230};
static_assert(std::size(MapEffects) == std::size(ValleyEffects), "one for each valley");
enum : uint32_t {
    TextStoryWaits = 123074,
    TextChapterWaits = 123071,
    TextNotMet = 123020,
    TextOnlyLook = 117764,
    TextPrevious = 123073,
    TextNext = 123002,
    TextFirstChapter = 123003  // id of the first chapter's title; the other titles have the next ids
};

Player_HeroFate& fates() { return *Player_HeroFate::Instance(); }

}  // namespace

HeroFateHomeFrame::HeroFateHomeFrame() : BaseFrame("HeroFateHome.xml") {}

void HeroFateHomeFrame::Show(uint8_t map) {
    m_map = map;
    m_tab = MainTab;
    openOrUpdate();
}

void HeroFateHomeFrame::ShowFor(const ScreenTarget& target) { Show(uint8_t(target.id)); }

void HeroFateHomeFrame::_initUI() {
    BaseFrame::_initUI();
    for (D_Control* control : get<D_Canvas>("MapCanvas")->controls())
        if (auto* canvas = dynamic_cast<D_Canvas*>(control)) {
            m_valleys.push_back({canvas, numberIn(canvas->GetName())});
            for (D_Control* picture : canvas->controls()) {
                const auto mark = uint16_t(numberIn(picture->GetName()));
                picture->setTag(mark);
                onTap(picture, this, [mark] { _changeHero(mark); });
            }
        }
    find(m_heroes, "MainCanvas.BottomCanvas.InfoCanvas.HeroListBox");
    m_text.attach(get<D_Canvas>("StoryCanvas.InfoCanvs"), {.label = "LabelContent", .text = "Story"});
    onClick("MainCanvas.HomeCanvas", [this] { Close(); });
    onClick("MainCanvas.LeftTopCanvas", [this] { openStory(); });
    onClick("MainCanvas.CanvasView", [this] { _changeTab(ViewTab); });
    onClick("MainCanvas.BottomCanvas.InfoCanvas.logo", [this] {
        constexpr uint16_t firstFamily = 0;
        HeroFateViewFrame::Instance()->Show(m_map, firstFamily, nullptr);
    });
    onClick("MainCanvas.BtnLeft", [this] { turnMap(-1); });
    onClick("MainCanvas.BtnRight", [this] { turnMap(1); });
    onClick("ViewCanvas.ShadeBg", [this] { _changeTab(MainTab); });
    onClick("StoryCanvas.ShadeBg", [this] { _changeTab(MainTab); });
    onClick("StoryCanvas.InfoCanvs.CanvasPre", [this] { turnChapter(-1); });
    onClick("StoryCanvas.InfoCanvs.CanvasNext", [this] { turnChapter(1); });
    for (int i = 0; i < Chapters; ++i)
        onClick(formatText("StoryCanvas.BottomCanvas.RewardCanvas%d", i + 1), [this, i] { chestClick(i); });
}

void HeroFateHomeFrame::_setText() {
    BaseFrame::_setText();
    setText("StoryCanvas.InfoCanvs.CanvasPre.Label", TextPrevious);
    setText("StoryCanvas.InfoCanvs.CanvasNext.Label", TextNext);
    setText("StoryCanvas.TipLabel", Texts::TapOutside);
}

void HeroFateHomeFrame::_initData() {
    BaseFrame::_initData();
    fates().forgetRequests();
    const std::vector<uint8_t> maps = Player_HeroFate::maps();
    if (!m_map && !maps.empty()) m_map = maps.front();
    _initMap();
    _changeTab(m_tab);
    m_logo.play(LogoEffect, get("MainCanvas.BottomCanvas.InfoCanvas.logo"));
}

// --- The valley

const T_HeroFateMapInfo* HeroFateHomeFrame::row() const { return heroFateTables().GetHeroFateMapInfo(m_map); }
const T_HFMapChapterInfo* HeroFateHomeFrame::chapter(int index) const {
    const bool exists = row() && index >= 0 && size_t(index) < row()->chapters.size();
    return exists ? &row()->chapters[size_t(index)] : nullptr;
}
bool HeroFateHomeFrame::isOpen(int index) const {
    return chapter(index) && fates().GetMapHeroNum(m_map) >= chapter(index)->NeedNo;
}
bool HeroFateHomeFrame::isTaken(int index) const { return fates().GetFateMapReward(m_map) >= index; }
bool HeroFateHomeFrame::isReady(int index) const { return isOpen(index) && !isTaken(index); }

void HeroFateHomeFrame::_initMap() {
    if (!row()) return;
    setPicture("MapCanvas.ImgMap", row()->Image);
    m_mapEffects.stop();
    if (m_map < std::size(MapEffects)) m_mapEffects.add(MapEffects[m_map], get("MapCanvas.ImgMap"));
    if (m_map == MistyMap) m_mapEffects.add(MistEffect, get("MapCanvas"));
    for (const Valley& valley : m_valleys) valley.canvas->setVisible(valley.map == m_map);
}

void HeroFateHomeFrame::_changeTab(E_HeroFateHomeFrameTab tab) {
    m_tab = tab;
    m_chestEffects.stop();
    show("MainCanvas", tab == MainTab);
    show("ViewCanvas", tab == ViewTab);
    show("StoryCanvas", tab == StoryTab && row());
    switch (tab) {
        case MainTab:
            _updateMap();
            _updateInfo();
            _updateHeroFateList();
            break;
        case ViewTab: say(TextOnlyLook); break;
        case StoryTab:
            m_chapter = 0;
            _updateStory();
            _updateFateReward();
    }
}

void HeroFateHomeFrame::_updateMap() {
    for (const Valley& valley : m_valleys) {
        if (valley.map != m_map) continue;
        for (D_Control* control : valley.canvas->controls()) {
            auto* picture = dynamic_cast<D_Image*>(control);
            if (!picture) continue;
            const auto mark = uint16_t(picture->getTag());
            const T_HeroFateInfo* family = heroFateTables().GetHeroFateInfo(mark);
            const SingleHeroFateInfo* fate = fates().GetSingleHeroFateInfo(mark);
            const T_HeroInfo* hero = fate ? heroTables().GetHeroInfo(fate->hero) : nullptr;
            if (family) picture->SetImage(hero && hero->Awake ? family->Image_B : family->Image_A);
            picture->SetGray(!family || !fate);
        }
    }
}

void HeroFateHomeFrame::_updateInfo() {
    m_scrollEffects.stop();
    if (!row()) return;
    setText("MainCanvas.LeftTopCanvas.LabelName", uint32_t(row()->NameId));
    setText("MainCanvas.BottomCanvas.InfoCanvas.LabelFate",
            std::to_string(fates().GetMapTotleHeroFate(m_map)));
    setPicture("MainCanvas.LeftTopCanvas.bkg", formatText("ui/res/fate/title%d.png", int(m_map)));
    for (int i = 0; i < Chapters; ++i) {
        auto* scroll = get<D_Image>(formatText("MainCanvas.LeftTopCanvas.scroll%d", i + 1));
        scroll->setVisible(chapter(i));
        scroll->SetImage("ui/res/fate/scroll.png");
        scroll->SetGray(!isTaken(i) && !isReady(i));
        if (isReady(i)) m_scrollEffects.add(OpenScrollEffect, scroll);
    }
}

// Lists fates that can begin first, then the others that the player has, then families of which he has had no
// hero yet. Within each group, fates with more points are listed first.
void HeroFateHomeFrame::_updateHeroFateList() {
    std::vector<uint16_t> marks = Player_HeroFate::familiesOf(m_map);
    enum Group { CanBegin, Begun, NotMet };
    const auto orderOf = [](uint16_t mark) {
        const SingleHeroFateInfo* fate = fates().GetSingleHeroFateInfo(mark);
        if (!fate) return std::tuple(NotMet, 0, -int(mark));
        return std::tuple(fate->level ? Begun : CanBegin, -int(fate->value), -int(mark));
    };
    std::sort(marks.begin(), marks.end(), [&](uint16_t a, uint16_t b) { return orderOf(a) < orderOf(b); });
    buildInPlace(m_heroes, int(marks.size()));
    for (int i = 0; i < m_heroes->Count(); ++i) {
        const uint16_t mark = marks[size_t(i)];
        D_Canvas* item = m_heroes->Data(i);
        auto* cell = item->Find<D_Canvas>("ItemCanvas");
        cell->setTag(mark);
        cell->RemoveAllEvent();
        onTap(cell, this, [mark] { _changeHero(mark); });
        cell->Show("ChoiceImg", false);
        showFateFamily(cell, mark, "FateLvLabel");
    }
}

void HeroFateHomeFrame::_changeHero(uint16_t mark) {
    if (!fates().GetSingleHeroFateInfo(mark)) return say(TextNotMet);
    HeroFateUpgradeFrame::Instance()->Show(mark);
}

// --- The valley's story

void HeroFateHomeFrame::openStory() {
    constexpr int firstChapter = 0;
    if (!chapter(firstChapter)) return;
    if (isOpen(firstChapter))
        _changeTab(StoryTab);
    else
        say(TextStoryWaits);
}

void HeroFateHomeFrame::turnChapter(int step) {
    const int next = m_chapter + step;
    if (step > 0 && chapter(next) && !isOpen(next)) return say(TextChapterWaits);
    m_chapter = next;
    _updateStory();
}

void HeroFateHomeFrame::_updateStory() {
    if (!chapter(m_chapter)) m_chapter = 0;
    if (!chapter(m_chapter)) return;
    setText("StoryCanvas.InfoCanvs.LabelTitle", TextFirstChapter + uint32_t(m_chapter));
    m_text.SetText(GetTextInfo(uint32_t(chapter(m_chapter)->StoryId)));
    show("StoryCanvas.InfoCanvs.CanvasPre", m_chapter > 0);
    show("StoryCanvas.InfoCanvs.CanvasNext", chapter(m_chapter + 1));
    get<D_Image>("StoryCanvas.InfoCanvs.CanvasNext.bkg")->SetGray(!isOpen(m_chapter + 1));
}

void HeroFateHomeFrame::_updateFateReward() {
    m_chestEffects.stop();
    for (int i = 0; i < Chapters; ++i) {
        auto* chest = get<D_Canvas>(formatText("StoryCanvas.BottomCanvas.RewardCanvas%d", i + 1));
        chest->setVisible(chapter(i));
        auto* box = chest->Find<D_Image>("ImgBox");
        box->SetImage(isTaken(i) ? "ui/res/dunge/box1_open.png" : "ui/res/domain/box1.png");
        box->SetGray(!isTaken(i) && !isReady(i));
        if (!isReady(i)) continue;
        for (int effect : ChestEffects) m_chestEffects.add(effect, chest);
    }
}

void HeroFateHomeFrame::chestClick(int index) {
    if (!chapter(index)) return;
    if (isTaken(index)) return say(Texts::ThisOneIsYours);
    if (!isOpen(index)) {
        const ItemInfo prize = chapter(index)->GiveItem;
        SetPopFrame(ItemInfoPopFrame::Instance());
        return ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, prize.id, prize.count);
    }
    // Chests are opened in order, whichever is tapped.
    const ItemInfo prize = chapter(fates().GetFateMapReward(m_map) + 1)->GiveItem;
    if (!CItemMgr::Instance()->CheckItemIsFull(prize.id, prize.count, nullptr))
        fates().MyRequestHeroFateMapReward(m_map);
}

// --- Turning to other valleys

void HeroFateHomeFrame::turnMap(int step) {
    const int last = Player_HeroFate::openMaps();  // the open valleys are numbered from 1 on
    if (!last) return;
    const int next = (m_map + step) % last;
    Show(uint8_t(next > 0 ? next : last));
    HeroFateMapFrame::Instance()->SetSelectArea(m_map);
}

void HeroFateHomeFrame::RespHeroFateUpdate() {
    if (IsShow()) _changeTab(MainTab);
}

void HeroFateHomeFrame::RespHeroFateMapReward() {
    if (IsShow() && m_tab == StoryTab) _updateFateReward();
}

// Returns from the story or the picture before it closes the window.
void HeroFateHomeFrame::onBackKey() {
    if (m_tab == MainTab)
        BaseFrame::onBackKey();
    else
        _changeTab(MainTab);
}

void HeroFateHomeFrame::Close(bool animated) {
    if (!IsShow()) return;
    for (Effects* effects : {&m_mapEffects, &m_logo, &m_chestEffects, &m_scrollEffects}) effects->stop();
    BaseFrame::Close(animated);
    g_bDoCheckNotify = true;
}
