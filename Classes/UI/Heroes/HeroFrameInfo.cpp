// Everything about one hero: himself on the left, and his pages.
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint32_t InscriptionPower = 10'000;
enum : uint32_t { TextPromote = 1805, TextAwaken = 34546, TextNotNeeded = 34595 };

// What the big button offers.
enum { Promotion = 0, Awakening = 1 };

// The pages that the tabs lead to, and the names of those.
constexpr const char* pages[] = {"HeroInfoCanvs.BaseInfoCanvs", "HeroInfoCanvs.HeroPosyCanvs",
                                 "HeroInfoCanvs.SoulArmsCanvs", "HeroInfoCanvs.FateUpgradeCanvs"};
constexpr uint32_t pageNames[] = {60123, 41115, 117701, 123011};

constexpr const char* lockPicture(bool locked) {
    return locked ? "ui/res/hero/hero_lock.png" : "ui/res/hero/hero_unlock.png";
}

}  // namespace

void HeroFrame::initInfo() {
    find(m_left, "HeroInfoCanvs.LeftCanvs");
    find(m_base, "HeroInfoCanvs.BaseInfoCanvs");
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        find(m_tabs[i], "CanvasTab_" + std::to_string(i + 1));
        onClick(m_tabs[i], &HeroFrame::_tabBtnClick);
    }
    const auto left = [this](const std::string& name, auto handler) { onClick(m_left->Find(name), handler); };
    left("UpgradeCanvs", &HeroFrame::_upgradeClickEvt);
    left("PreImg", &HeroFrame::_changeHeroClickEvt);
    left("NextImg", &HeroFrame::_changeHeroClickEvt);
    left("LockImg", &HeroFrame::_lockClickEvt);
    left("SkinImg", &HeroFrame::_skinClickEvt);
    left("ButtomCanvs.UpdateExpImg", &HeroFrame::_booksClickEvt);
    left("ButtomCanvs.PeakLevelImg", &HeroFrame::_peakClickEvt);
    for (const char* icon : {"Tower", "Site", "Totem", "SandTable", "TeamDefend"})
        left("ButtomCanvs.PostionCanvs." + std::string(icon) + "IconImg", &HeroFrame::_serviceClickEvt);
    initPanels();
    initFate();
    initSources();
    m_posy.attach(this, get<D_Canvas>(pages[PageInscriptions]));
    m_soulArms.attach(this, get<D_Canvas>(pages[PageSoulArms]));
}

void HeroFrame::_showHeroInfo(bool shown, bool keep) {
    m_info->setVisible(shown);
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        // The other pages come with their features.
        m_tabs[i]->setVisible(shown && optional(pages[i]));
        m_tabs[i]->Find<D_Label>("Label")->SetTextId(pageNames[i]);
    }
    show("BackImg", shown);
    if (!shown) return m_posy.show(nullptr);
    if (!keep) m_talentAsked.release();
    if (D_Control* title = optional("TitleBkgCanvs")) title->setVisible(false);
    if (m_pTitleLabel) m_pTitleLabel->setVisible(false);
    keep ? refreshPage() : _HeroInfo_ChangeTab(PageBase);
    _HeroInfo_RefreshLeft();
}

// --- Pages

void HeroFrame::_tabBtnClick(D_Control* tab) {
    if (m_tab == HeroTabDevour) {
        if (hero()) HeroHandleFrame::Instance()->goShow(m_hero, E_HeroHandle(tab->getTag()));
        return;
    }
    if (tab->getTag() == PageInscriptions && !GetMainPlayer()->CheckBattlePower(InscriptionPower)) return;
    _HeroInfo_ChangeTab(tab->getTag());
}

void HeroFrame::_HeroInfo_ChangeTab(int page) {
    m_page = page;
    for (int i = 0; i < 4; ++i)
        if (D_Control* canvas = optional(pages[i])) canvas->setVisible(i == page);
    if (page != PageInscriptions) m_posy.show(nullptr);
    _updateTabs(page);
    m_sources.hide();
    m_left->setVisible(true);
    m_left->Show("ButtomCanvs", page != PageFate);
    if (page != PageBase) return refreshPage();
    for (D_Canvas* panel : m_panels) panel->setVisible(panel == m_panels[PanelSkill]);
    _HeroInfo_RefreshBaseInfo();
}

void HeroFrame::refreshPage() {
    switch (m_page) {
        case PageInscriptions: return m_posy.show(hero());
        case PageSoulArms: return m_soulArms.show(hero());
        case PageFate: return _refreshFateUpgrade();
        default: return _HeroInfo_RefreshBaseInfo();
    }
}

// --- Ways to them

void HeroFrame::showPage(const Hero* hero, int page) {
    if (!hero || !open()) return;
    ShowHeroInfo(hero);
    _HeroInfo_ChangeTab(page);
}

void HeroFrame::DirectShowHeroInfo_SoulArms(const Hero* hero) { showPage(hero, PageSoulArms); }
void HeroFrame::ShowHeroPosy(const Hero* hero) { showPage(hero, PageInscriptions); }

bool HeroFrame::ShowHeroPosy() {
    constexpr uint16_t bell = 2;
    constexpr uint32_t needsBell = 34219, nobody = 34329;
    constexpr int neededStars = 3;
    Player* player = GetMainPlayer();
    if (!player->IsBuilt(bell)) return say(needsBell), false;
    if (!player->CheckBattlePower(InscriptionPower)) return false;
    const Hero* best = nullptr;
    for (auto [id, hero] : player->GetHeroList())
        if (hero->GetHeroInfo() && hero->GetHeroInfo()->Star > neededStars && (!best || SortHero(hero, best)))
            best = hero;
    if (!best) return say(nobody), false;
    ShowHeroPosy(best);
    return true;
}

void HeroFrame::RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& answer) {
    Refresh();
    if (IsShow() && m_tab == HeroTabInfo && m_page == PageInscriptions) m_posy.RespInlayHeroPosy(answer);
}

void HeroFrame::_updateTabs(int tag) {
    for (D_Canvas* tab : m_tabs) showTab(tab, tab->getTag() == tag);
}

// --- Himself

void HeroFrame::_HeroInfo_RefreshLeft() {
    const Hero* hero = this->hero();
    if (!IsShow() || !hero || !hero->GetHeroInfo()) return;
    const T_HeroInfo& kind = *hero->GetHeroInfo();
    auto* figure = m_left->Find<D_Image>("HeroImg");
    auto* light = m_left->Find<D_Image>("BkImage");
    ShowHeroOnStage(figure, light, kind, m_effects);
    play(45, m_left->Find("UpgradeCanvs"));
    m_left->SetPicture("ButtomCanvs.AtrCanvs.BkImg", GetHeroFlagResource(kind.Quality));
    m_left->Find<D_Label>("NameCanvs.NameLabel")->SetTextId(uint32_t(kind.NameID));
    m_left->Find<D_Label>("LvlCanvs.LvlLabel")->SetText(std::to_string(hero->GetLvl()));
    m_left->Find<D_Label>("LvlCanvs.MaxLvlLabel")->SetText(std::to_string(kind.MaxLvl));
    ShowHeroStars(m_left->Find<D_Canvas>("StarCanvs"), hero);
    m_left->Find<D_Image>("LockImg")->SetImage(lockPicture(hero->locked));
    std::vector<T_HeroSkinInfo> skins;
    heroSkinTables().GetHeroSkin(kind.Id, skins);
    m_left->Find("SkinImg")->setVisible(!skins.empty());
    showPromotion(*hero);
    showExperience(*hero);
    showService(*hero);
}

void HeroFrame::showPromotion(const Hero& hero) {
    auto* button = m_left->Find<D_Canvas>("UpgradeCanvs");
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    const bool awakens = heroSkinTables().GetHeroAwarkInfo(kind.Id);
    const bool rises = int(hero.GetLvl()) == kind.MaxLvl && kind.NextID;
    button->setVisible(hero.IsCanPromotion() && (awakens || rises));
    button->setTag(awakens ? Awakening : Promotion);
    button->Find<D_Label>("Label")->SetTextId(awakens ? TextAwaken : TextPromote);
}

void HeroFrame::showExperience(const Hero& hero) {
    const HeroBar bar = HeroExpBar(hero.GetBaseID(), int(hero.GetLvl()), hero.GetExp());
    auto* bottom = m_left->Find<D_Canvas>("ButtomCanvs");
    auto* progress = bottom->Find<D_Progress>("AtrCanvs.AtrCanvs_1.ProgressExp");
    progress->SetMaximum(bar.maximum);
    progress->SetContentValue(bar.value);
    bottom->Find<D_Label>("AtrCanvs.AtrCanvs_1.ExpNumLabel")->SetText(bar.text());
    bottom->Find("UpdateExpImg")->setVisible(!hero.GetHeroInfo()->UnFight && !hero.IsCanPeakLevel());
    bottom->Find("PeakLevelImg")->setVisible(hero.IsCanPeakLevel());
}

void HeroFrame::showService(const Hero& hero) {
    auto* places = m_left->Find<D_Canvas>("ButtomCanvs.PostionCanvs");
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    const std::pair<const char*, bool> services[] = {
        {"TowerIconImg", hero.tower},
        {"SiteIconImg", hero.site},
        {"TotemIconImg", hero.totem},
        {"SandTableIconImg", teams->IsHeroInTeam(TeamSandTable, hero)},
        {"TeamDefendIconImg", teams->IsHeroInTeam(TeamInDungeon, hero)}};
    bool needed = false;
    for (auto [icon, serves] : services) {
        places->Find(icon)->setVisible(serves);
        needed |= serves;
    }
    places->Find<D_Label>("TipLabel")->SetText(needed ? "" : GetTextInfo(TextNotNeeded));
}

// --- His buttons

void HeroFrame::_upgradeClickEvt(D_Control* button) {
    Hero* hero = this->hero();
    if (!hero) return;
    if (button->getTag() == Awakening) return HeroAwakeFrame::Instance()->Show(hero);
    limitedPacks->reportLack(uint32_t(hero->GetID()), MSG_REQUEST_TRIGGERGIFT_LACK::Promotion);
    HeroPromotionFrame::Instance()->Show(hero);
}

void HeroFrame::_changeHeroClickEvt(D_Control* arrow) {
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo()) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    const auto shown = std::find(heroes.begin(), heroes.end(), hero());
    if (shown == heroes.end()) return;
    const size_t place = size_t(shown - heroes.begin()), count = heroes.size();
    _initHero(heroes[(place + (arrow->getTag() ? 1 : count - 1)) % count]);
    _resetSkillActionCanvas();
    Refresh();
}

// A locked hero is never offered as material.
void HeroFrame::_lockClickEvt(D_Control* lock) {
    Hero* hero = this->hero();
    if (!hero) return;
    hero->locked = !hero->locked;
    std::set<int>& locked = g_mapUserCacheData[GetMainPlayer()->GetUserId()];
    if (hero->locked)
        locked.insert(hero->GetID());
    else
        locked.erase(hero->GetID());
    SaveLocalFile();
    static_cast<D_Image*>(lock)->SetImage(lockPicture(hero->locked));
}

void HeroFrame::_booksClickEvt(D_Control*) {
    if (!hero()) return;
    HeroHandleFrame::Instance()->SetReturnFrame(nullptr);
    HeroHandleFrame::Instance()->goShow(m_hero, HandleExp);
}

void HeroFrame::_skinClickEvt(D_Control*) {
    if (hero())
        HeroManualFrame::Instance()->ShowHeroSkinByMark(hero()->GetHeroInfo()->Mark, HeroSkinPage::Worn);
}
void HeroFrame::_peakClickEvt(D_Control*) { HeroPeakLevelFrame::Instance()->ShowType(PeakRing, m_hero); }

void HeroFrame::_serviceClickEvt(D_Control* icon) {
    const Hero* hero = this->hero();
    if (!hero) return;
    const std::string& name = icon->GetName();
    if (name == "SandTableIconImg")
        return CHeroTeamMgr::Instance()->GotoTeamSettingWithHero(TeamSandTable, hero->GetID(), this);
    if (name == "TeamDefendIconImg") return CHeroTeamMgr::Instance()->GotoTeamSetting(TeamInDungeon, this);
    if (name == "TowerIconImg") return Screens::show("HeroTowerFrame", {.building = hero->tower});
    if (name == "SiteIconImg") return Screens::show("HeroSiteFrame", {.building = hero->site});
    Screens::show("HeroTotemFrame", {.building = hero->totem});
}
