#include "Classes/UI/Heroes/HeroPeakLevelBookFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Heroes/HeroBookLessons.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
constexpr int Slots = 3;  // how many kinds of books the player can choose at once
constexpr int ReadEffect = 10, ReadSound = 903;
enum : uint32_t { TextEnough = 2038, TextPeak = 2027 };
}  // namespace

const Hero* HeroPeakLevelBookFrame::hero() const { return ownHero(m_hero); }

int64_t HeroPeakLevelBookFrame::neededExp() const {
    if (!hero()) return 0;
    const TopLevelInfo* next = heroBonusTables().GetTopLevelInfoByLvl(int(hero()->GetTopLevel()) + 1);
    return next ? next->NeedExp : 0;
}

void HeroPeakLevelBookFrame::_initUI() {
    FormBase::_initUI();
    const auto value = [](uint16_t item) {
        const T_ItemInfo* book = itemTables().GetItemDBInfo(item);
        return book ? book->Data : 0;
    };
    const auto room = [this] { return hero() ? neededExp() - int64_t(hero()->peakExp) : 0; };
    m_books.attach(this, get<D_ListBox>("HeroDevourCanvs.ChoiceCanvs.BookListBox"),
                   {.value = value, .room = room, .enough = TextEnough}, [this] { refreshExpAddNumLabel(); });
    onClick("BackImg", [this] { closeToCaller(); });
    onClick("HeroDevourCanvs.InfoCanvs.UpgradeCanvs", [this] { read(); });
}

void HeroPeakLevelBookFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Learn));
    setText("HeroDevourCanvs.InfoCanvs.UpgradeCanvs.Label", Texts::Learn);
}

void HeroPeakLevelBookFrame::goShow(uint32_t hero, FormBase* caller) {
    m_hero = hero;
    m_caller = caller;
    openOrUpdate();
}

void HeroPeakLevelBookFrame::ShowFor(const ScreenTarget& target) { goShow(target.hero, nullptr); }

void HeroPeakLevelBookFrame::_initData() {
    FormBase::_initData();
    m_effect.stop();
    std::vector<const T_ItemInfo*> books;
    GetDBItemsByType(LevelLessons, books);
    m_books.open(get<D_ListBox>("HeroDevourCanvs.InfoCanvs.DevourListBox"), Slots, books);
    RespUpgradeHeroExp();
}

void HeroPeakLevelBookFrame::_doClose() {
    m_effect.stop();
    FormBase::_doClose();
    if (GameFrame* city = GameFrame::Instance()) city->CheckPlayAchievementTask();
}

void HeroPeakLevelBookFrame::RespUpgradeHeroExp() {
    if (!IsShow() || !hero()) return;
    ShowHeroInfo();
    m_books.showShelf();
}

void HeroPeakLevelBookFrame::ShowHeroInfo() {
    auto* info = get<D_Canvas>("HeroDevourCanvs.InfoCanvs");
    showReader(info->Find<D_Canvas>("HeroCanvs"), *hero());
    const TopLevelInfo* now = heroBonusTables().GetTopLevelInfoByLvl(int(hero()->GetTopLevel()));
    info->SetText("SkillCanvs.SkillLvl", formatText(GetTextInfo(TextPeak), now ? now->ShowLv.c_str() : "0"));
    refreshExpAddNumLabel();
}

void HeroPeakLevelBookFrame::refreshExpAddNumLabel() {
    if (!hero()) return;
    auto* lesson = get<D_Canvas>("HeroDevourCanvs.InfoCanvs.SkillCanvs");
    const int64_t needed = neededExp(), chosen = m_books.pending();
    const int64_t now = std::min<int64_t>(hero()->peakExp, needed), after = std::min(now + chosen, needed);
    showGain(lesson, "ExpAddNumLabel", chosen);
    lesson->SetText("ExpNumLabel", formatText("%d/%d", int(after), int(needed)));
    const int maximum = std::max(int(needed), 1);
    showBar(lesson, "ProCreate", {int(now), maximum});
    showBar(lesson, "ProCreateAdd", {int(after), maximum});
    enable("HeroDevourCanvs.InfoCanvs.UpgradeCanvs", chosen > 0);
}

void HeroPeakLevelBookFrame::read() {
    if (!hero() || !m_books.give(int(m_hero), TeachPeak)) return;
    AudioManager::Instance()->PlayEffect(ReadSound);
    m_effect.play(ReadEffect, get("HeroDevourCanvs.InfoCanvs.SkillCanvs.ImgCanvs"));
}
