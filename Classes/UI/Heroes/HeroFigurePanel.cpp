#include "Classes/UI/Heroes/HeroFigurePanel.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextAwaken = 34546,
    TextNotNeeded = 34595,
    TextOnAPorch = 990301,
    TextInATower = 990302,
    TextInAPost = 990303,
    TextSandTable = 990304,
    TextTeam = 990305
};
constexpr int ButtonGlow = 45;  // effect

bool isInTeam(EType_Team team, const Hero& hero) {
    return CHeroTeamMgr::Instance()->IsHeroInTeam(team, hero);
}

// The posts that a hero can have, in the order of their icons.
struct Post {
    const char* icon;
    uint32_t name;
    bool (*has)(const Hero& hero);
    void (*open)(const Hero& hero, FormBase* caller);  // called when the player taps the icon
};
constexpr Post posts[] = {
    {"SiteIconImg", TextOnAPorch, [](const Hero& hero) { return hero.site != 0; },
     [](const Hero& hero, FormBase*) { Screens::show("HeroSiteFrame", {.building = hero.site}); }},
    {"TowerIconImg", TextInATower, [](const Hero& hero) { return hero.tower != 0; },
     [](const Hero& hero, FormBase*) { Screens::show("HeroTowerFrame", {.building = hero.tower}); }},
    {"TotemIconImg", TextInAPost, [](const Hero& hero) { return hero.totem != 0; },
     [](const Hero& hero, FormBase*) { Screens::show("HeroTotemFrame", {.building = hero.totem}); }},
    {"SandTableIconImg", TextSandTable, [](const Hero& hero) { return isInTeam(TeamSandTable, hero); },
     [](const Hero& hero, FormBase* caller) {
         CHeroTeamMgr::Instance()->GotoTeamSettingWithHero(TeamSandTable, hero.GetID(), caller);
     }},
    {"TeamDefendIconImg", TextTeam, [](const Hero& hero) { return isInTeam(TeamInDungeon, hero); },
     [](const Hero&, FormBase* caller) {
         CHeroTeamMgr::Instance()->GotoTeamSetting(TeamInDungeon, caller);
     }}};

constexpr const char* lockPicture(bool locked) {
    return locked ? "ui/res/hero/hero_lock.png" : "ui/res/hero/hero_unlock.png";
}

}  // namespace

Hero* HeroFigurePanel::hero() const { return ownHero(m_hero); }

void HeroFigurePanel::attach(FormBase* frame, D_Canvas* canvas, Effects* effects) {
    m_frame = frame;
    m_canvas = canvas;
    m_effects = effects;
    const auto on = [&](const std::string& button, std::function<void()> tapped) {
        onTap(canvas->Find(button), frame, std::move(tapped));
    };
    on("UpgradeCanvs", [this] { promote(); });
    on("PreImg", [this] { turn(false); });
    on("NextImg", [this] { turn(true); });
    on("LockImg", [this] { toggleLock(); });
    on("SkinImg", [this] {
        if (hero())
            HeroManualFrame::Instance()->ShowHeroSkinByMark(hero()->GetHeroInfo()->Mark, HeroSkinPage::Worn);
    });
    on("ButtomCanvs.UpdateExpImg", [this] {
        if (hero()) HeroHandleFrame::Instance()->goShow(m_hero, HandleExp);
    });
    on("ButtomCanvs.PeakLevelImg", [this] { HeroPeakLevelFrame::Instance()->ShowType(PeakRing, m_hero); });
    for (const Post& post : posts)
        on(std::string("ButtomCanvs.PostionCanvs.") + post.icon, [this, &post] {
            if (const Hero* hero = this->hero()) post.open(*hero, m_frame);
        });
}

void HeroFigurePanel::setVisible(bool visible) { m_canvas->setVisible(visible); }
void HeroFigurePanel::showLowerPart(bool shown) { m_canvas->Show("ButtomCanvs", shown); }

void HeroFigurePanel::lockArrows() {
    const auto enable = [this](bool on) {
        for (const char* arrow : {"PreImg", "NextImg"}) m_canvas->Enable(arrow, on);
    };
    constexpr float pause = 1;  // second
    enable(false);
    m_canvas->run(
        Sequence::create({Delay::create(pause), Call::create(bind(m_frame, [enable] { enable(true); }))}));
}

void HeroFigurePanel::show(const Hero& hero) {
    m_hero = uint32_t(hero.GetID());
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    ShowHeroOnStage(m_canvas->Find<D_Image>("HeroImg"), m_canvas->Find<D_Image>("BkImage"), kind, *m_effects);
    m_effects->add(ButtonGlow, m_canvas->Find("UpgradeCanvs"));
    m_canvas->SetPicture("ButtomCanvs.AtrCanvs.BkImg", GetHeroFlagResource(kind.Quality));
    m_canvas->SetText("NameCanvs.NameLabel", uint32_t(kind.NameID));
    m_canvas->SetText("LvlCanvs.LvlLabel", std::to_string(hero.GetLvl()));
    m_canvas->SetText("LvlCanvs.MaxLvlLabel", std::to_string(kind.MaxLvl));
    ShowHeroStars(m_canvas->Find<D_Canvas>("StarCanvs"), &hero);
    m_canvas->SetPicture("LockImg", lockPicture(hero.locked));
    std::vector<T_HeroSkinInfo> skins;
    heroSkinTables().GetHeroSkin(kind.Id, skins);
    m_canvas->Show("SkinImg", !skins.empty());
    showPromotion(hero);
    showExperience(hero);
    fillPosts(hero);
}

void HeroFigurePanel::showPromotion(const Hero& hero) {
    auto* button = m_canvas->Find<D_Canvas>("UpgradeCanvs");
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    const bool awakens = heroSkinTables().GetHeroAwarkInfo(kind.Id);
    const bool rises = int(hero.GetLvl()) == kind.MaxLvl && kind.NextID;
    button->setVisible(hero.IsCanPromotion() && (awakens || rises));
    button->Find<D_Label>("Label")->SetTextId(awakens ? TextAwaken : Texts::Promote);
}

void HeroFigurePanel::showExperience(const Hero& hero) {
    const HeroBar bar = HeroExpBar(hero.GetBaseID(), int(hero.GetLvl()), hero.GetExp());
    auto* bottom = m_canvas->Find<D_Canvas>("ButtomCanvs");
    auto* progress = bottom->Find<D_Progress>("AtrCanvs.AtrCanvs_1.ProgressExp");
    progress->SetMaximum(bar.maximum);
    progress->SetContentValue(bar.value);
    bottom->Find<D_Label>("AtrCanvs.AtrCanvs_1.ExpNumLabel")->SetText(bar.text());
    bottom->Find("UpdateExpImg")->setVisible(hero.fights() && !hero.IsCanPeakLevel());
    bottom->Find("PeakLevelImg")->setVisible(hero.IsCanPeakLevel());
}

void HeroFigurePanel::fillPosts(const Hero& hero) {
    auto* places = m_canvas->Find<D_Canvas>("ButtomCanvs.PostionCanvs");
    constexpr float margin = 8, step = 44;
    int count = 0;
    uint32_t name = 0;
    for (const Post& post : posts) {
        const bool has = post.has(hero);
        places->Show(post.icon, has);
        if (!has) continue;
        placeFromStart(places->Find(post.icon), margin + step * float(count++));
        name = post.name;
    }
    // There is only space for a name if the hero has a single post.
    places->SetText("NameLabel", count == 1 ? GetTextInfo(name) : "");
    places->SetText("TipLabel", count ? "" : GetTextInfo(TextNotNeeded));
}

// --- Buttons for the hero

void HeroFigurePanel::promote() {
    Hero* hero = this->hero();
    if (!hero) return;
    if (heroSkinTables().GetHeroAwarkInfo(hero->GetHeroInfo()->Id))
        return HeroAwakeFrame::Instance()->Show(hero);
    limitedPacks->reportLack(uint32_t(hero->GetID()), MSG_REQUEST_TRIGGERGIFT_LACK::Promotion);
    HeroPromotionFrame::Instance()->Show(hero);
}

void HeroFigurePanel::turn(bool forward) {
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : ownHeroes())
        if (hero->GetHeroInfo()) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    const auto shown = std::find(heroes.begin(), heroes.end(), hero());
    if (shown == heroes.end()) return;
    const size_t place = size_t(shown - heroes.begin()), count = heroes.size();
    m_turned(uint32_t(heroes[(place + (forward ? 1 : count - 1)) % count]->GetID()));
}

void HeroFigurePanel::toggleLock() {
    Hero* hero = this->hero();
    if (!hero) return;
    hero->locked = !hero->locked;
    std::set<int>& locked = g_mapUserCacheData[ownId()];
    if (hero->locked)
        locked.insert(hero->GetID());
    else
        locked.erase(hero->GetID());
    SaveLocalFile();
    m_canvas->SetPicture("LockImg", lockPicture(hero->locked));
}
