#include "Classes/UI/Heroes/HeroPeakLevelBookFrame.h"

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
constexpr int Kinds = 3;  // how many kinds of books the player can choose at once
constexpr int ReadEffect = 10, ReadSound = 903;
enum : uint32_t { TextEnough = 2038, TextPeak = 2027 };
}  // namespace

const Hero* HeroPeakLevelBookFrame::hero() const { return ownHero(m_hero); }

int64_t HeroPeakLevelBookFrame::need() const {
    const TopLevelInfo* next =
        hero() ? heroBonusTables().GetTopLevelInfoByLvl(int(hero()->GetTopLevel()) + 1) : nullptr;
    return next ? next->NeedExp : 0;
}

void HeroPeakLevelBookFrame::_initUI() {
    FormBase::_initUI();
    const auto value = [](uint16_t item) {
        const T_ItemInfo* book = itemTables().GetItemDBInfo(item);
        return book ? book->Data : 0;
    };
    const auto room = [this] { return hero() ? need() - int64_t(hero()->peakExp) : 0; };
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
    m_books.open(get<D_ListBox>("HeroDevourCanvs.InfoCanvs.DevourListBox"), Kinds, books);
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
    auto* head = info->Find<D_Canvas>("HeroCanvs");
    const T_HeroInfo& kind = *hero()->GetHeroInfo();
    head->SetPicture("IconImg", kind.Icon_s);
    head->SetText("LvlLabel", uint32_t(kind.NameID));
    SetHeroBkgByHero(head->Find<D_Image>("HeadBkImg"), hero());
    ShowHeroStars(head, hero());
    const TopLevelInfo* now = heroBonusTables().GetTopLevelInfoByLvl(int(hero()->GetTopLevel()));
    info->SetText("SkillCanvs.SkillLvl", formatText(GetTextInfo(TextPeak), now ? now->ShowLv.c_str() : "0"));
    refreshExpAddNumLabel();
}

void HeroPeakLevelBookFrame::refreshExpAddNumLabel() {
    if (!hero()) return;
    auto* lesson = get<D_Canvas>("HeroDevourCanvs.InfoCanvs.SkillCanvs");
    const int64_t pending = m_books.pending(), have = std::min<int64_t>(hero()->peakExp, need());
    const int64_t after = std::min(have + pending, need());
    lesson->Show("ExpAddNumLabel", pending > 0);
    lesson->SetText("ExpAddNumLabel", formatText("+%lld", static_cast<long long>(pending)));
    lesson->SetText("ExpNumLabel", formatText("%d/%d", int(after), int(need())));
    for (auto [bar, value] : {std::pair("ProCreate", have), {"ProCreateAdd", after}}) {
        lesson->Find<D_Progress>(bar)->SetMaximum(int(std::max<int64_t>(need(), 1)));
        lesson->Find<D_Progress>(bar)->SetContentValue(int(value));
    }
    enable("HeroDevourCanvs.InfoCanvs.UpgradeCanvs", pending > 0);
}

void HeroPeakLevelBookFrame::read() {
    if (!hero() || !m_books.give(int(m_hero), TeachPeak)) return;
    AudioManager::Instance()->PlayEffect(ReadSound);
    m_effect.play(ReadEffect, get("HeroDevourCanvs.InfoCanvs.SkillCanvs.ImgCanvs"));
}
