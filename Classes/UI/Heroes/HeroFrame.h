// The player's heroes. Three views take turns: the list of all (HeroFrameList.cpp), everything about one of
// them (HeroFrameInfo.cpp, his skill and values in HeroFramePanels.cpp, HeroFrameTalents.cpp and
// HeroFramePets.cpp, his fate and the sources of his strength in HeroFrameFate.cpp), and his lessons from
// others (HeroFrameDevour.cpp).
#pragma once

#include <array>
#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/HeroFate/FateUpgradePanel.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroSources.h"
#include "Classes/UI/Heroes/PetChoice.h"
#include "Classes/UI/Runes/HeroPosyPage.h"
#include "Classes/UI/SoulArms/HeroSoulArmsPage.h"

class Building;
class D_Image;
class D_Label;
class D_ListBox;
class Hero;

enum E_HeroFrameTab { HeroTabList = 0, HeroTabDevour = 1, HeroTabInfo = 2 };

class HeroFrame : public FormBase {
public:
    HeroFrame() : FormBase("hero.xml") {}
    static HeroFrame* Instance() { return single<HeroFrame>(); }

    // Only once there is a hero altar.
    void Show() override;
    void ShowFor(const ScreenTarget& target) override;
    // Something about the heroes has changed.
    void Refresh();
    void ChangeTab(E_HeroFrameTab tab);
    void StopHeroEffect();
    void Update();  // once a second
    void LoadFrame() override;

    // --- Ways in
    void ShowHeroInfo(const Hero* hero);        // from within
    void DirectShowHeroInfo(const Hero* hero);  // from elsewhere; nothing while it is open
    void ShowHeroTalentInfo(const Hero* hero);
    void ShowHeroDevour();
    // His letters, in the signpost's case those of the best who can have any.
    bool ShowHeroPosy();
    void ShowHeroPosy(const Hero* hero);
    void DirectShowHeroInfo_SoulArms(const Hero* hero);
    void DirectShowHeroDevour(const Hero* hero);
    void SetReturnFrame(BaseFrame* frame) { m_return = frame; }  // where the back button leads

    // --- Answers
    void MainCanvas_AddHeroGrid();
    void RespActiveTalent(uint32_t hero, int kind, bool success);
    void ReflashPetList(bool keep);
    void RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& answer);
    // Chooses a teacher, or no longer; and the chosen ones give their lessons.
    void choose(uint32_t id);
    void DevourHeros();
    void RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer);
    void DoReqUpgrade(bool credits) { m_fate.DoReqUpgrade(credits); }  // of his fate
    void ReflashItem();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    Hero* hero() const;  // the one who is shown; null without one
    void _initHero(const Hero* hero);
    void play(int effect, D_Control* control);
    bool open();
    void _backClickEvt(D_Control*);

    // --- The list
    void initList();
    void _showHeroMain(bool show);
    bool _initMainHeroListBox();
    bool isFiltered() const;
    std::vector<const Hero*> listed() const;
    void showCell(D_Canvas* cell, const Hero& hero);
    void MainCanvas_InitHeroGrid(D_Canvas* cell, int tag);
    D_Canvas* listCell(int index) const;
    void showCounter();
    void _reflashHeroTab();
    void _heroTabClickEvt(D_Control* filter);
    void _heroTabItemClickEvt(D_Control* entry);
    void _formClick(D_Control*) { _reflashHeroTab(); }
    void _clickMainHeroListEvt(D_Control* cell);
    void _unLockHeroGrid(D_Control*);
    void _preferenceClickEvt(D_Control*);

    // --- One hero
    enum Page { PageBase = 0, PageInscriptions = 1, PageSoulArms = 2, PageFate = 3 };
    enum Panel { PanelSkill = 0, PanelTalent = 1, PanelPet = 2, PanelAttributes = 3 };
    void initInfo();
    void _showHeroInfo(bool show, bool keep);
    void _HeroInfo_ChangeTab(int page);
    void refreshPage();
    void showPage(const Hero* hero, int page);
    void _updateTabs(int tag);
    void _tabBtnClick(D_Control* tab);
    void _HeroInfo_RefreshLeft();
    void showExperience(const Hero& hero);
    void showPromotion(const Hero& hero);
    void showService(const Hero& hero);
    void _upgradeClickEvt(D_Control* button);
    void _changeHeroClickEvt(D_Control* arrow);
    void _lockClickEvt(D_Control*);
    void _booksClickEvt(D_Control*);
    void _serviceClickEvt(D_Control* icon);
    void _skinClickEvt(D_Control*);
    void _peakClickEvt(D_Control*);

    void initPanels();
    void _HeroInfo_RefreshBaseInfo();
    void _changeHeroBaseInfoSubTab(Panel panel);
    void _ShowSkillSelect(Panel panel);
    void _panelClickEvt(D_Control* icon);
    void _HeroInfo_RefreshSkill();
    void _skillUpgradeClickEvt(D_Control*);
    void _HeroInfo_RefreshAttr();
    void _attrPageClickEvt(D_Control* button);

    // Talents: the slots change places when the player changes the talents.
    void initTalents();
    void _HeroInfo_RefreshTalent();
    void _HeroInfo_RefreshTalentSkill();
    void _HeroInfo_ReflashTalentSkillImg(D_Canvas* slot, uint16_t talent, bool selected, int state);
    void _selectedTalentSkillIconClickEvt(D_Control* slot);
    void _talentButtonClickEvt(D_Control* button);
    void _excuteChangeTalentSkillAction();
    void _resetSkillActionCanvas();

    // --- His fate, and the sources of his strength
    void initFate();
    void _refreshFateUpgrade();
    void SetButtonNextEnable(bool on);
    void initSources();
    void _showAddMoreAttribute();
    void goToSource(HeroSource source);

    void initPets();
    void _setPetListVisible(bool list);
    void _petChangeClickEvt(D_Control*);

    // --- His lessons
    void initDevour();
    void _showHeroDevour(bool show);
    void _devour_setCurHeroInfo(bool initial);
    void _refreshDevour();
    int pendingSkillExp() const;
    void showChosen();
    bool isChosen(uint32_t id) const;
    void _clickDevourHeroChoiceListEvt(D_Control* cell);
    void _clickDevourHeroListEvt(D_Control* slot);
    void _quickAddClickEvt(D_Control*);
    void _devourClickEvt(D_Control*);
    void changeClick(D_Control* toggle);
    void _clickDevourBackEvt(D_Control*);

    E_HeroFrameTab m_tab = HeroTabList;
    int m_page = PageBase;
    Panel m_panel = PanelSkill;
    uint32_t m_hero = 0;  // his id
    engine::Weak<BaseFrame> m_return;
    Effects m_effects;

    D_Canvas *m_list = nullptr, *m_info = nullptr, *m_left = nullptr, *m_base = nullptr;
    D_ListBox* m_heroes = nullptr;
    D_Control* m_catcher = nullptr;  // closes open filters
    std::array<D_Canvas*, 4> m_filters{}, m_tabs{};
    std::optional<float> m_listOffset;  // where the player has left it
    int m_counted = 0;

    std::array<D_Canvas*, 4> m_panels{}, m_selectors{};
    std::array<float, 4> m_selectorPlaces{};
    PagedText m_skillText, m_petText;
    FateUpgradePanel m_fate;
    HeroSourcesPanel m_sources;
    HeroPosyPage m_posy;
    HeroSoulArmsPage m_soulArms;
    struct TalentSlot {
        D_Canvas *slot = nullptr, *flying = nullptr;
        engine::Point home;
    };
    std::array<TalentSlot, 2> m_talents;
    Effects m_talentEffects;
    RequestLock m_talentAsked;
    D_ListBox* m_pets = nullptr;
    PetChoice m_petChoice;

    D_Canvas* m_devour = nullptr;
    D_ListBox *m_desk = nullptr, *m_teachers = nullptr;
    std::array<uint32_t, 5> m_chosen{};  // their ids, by their places on the desk
    // The bar of his skill, as it is shown while it runs to what he has learned.
    int m_shownLevel = 0;
    HeroBar m_shownBar;
    bool m_filling = false;
};
