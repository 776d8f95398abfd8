// Tabs of screens that other features open: Screens::show("HeroFrame", {.tab = HeroTabDevour}).
#pragma once

// Of DungenMainFrame.
enum E_DungenGroupTab { DungeonsNormal = 0, DungeonsElite = 1, DungeonsHard = 2 };

// `HeroTabDevour`: a hero's lessons, for which other heroes are used up.
enum E_HeroFrameTab { HeroTabList = 0, HeroTabDevour = 1, HeroTabInfo = 2 };
enum E_HeroTalentFrameTab { TalentRefreshTab = 0, TalentUpgradeTab = 1 };
// Of HeroHandleFrame and HeroSelectFrame: what a hero learns from books, levels or his skill.
enum E_HeroHandle { HandleExp = 0, HandleSkill = 1 };

// Of HeroFrame_Recruit. The tabs below 0 are only there while their offers last.
enum RecruitTab { LimitedTab = -1, LotteryTab = -2, CreditTab = 0, ChipTab = 1, ManualTab = 2, HonorTab = 3 };

enum E_HeroManualFrameSubTab_Main {
    ManualAll = 1,
    ManualPurple = 2,
    ManualBlue = 3,
    ManualGreen = 4,
    ManualSkins = 5,
    ManualTalents = 6,
    ManualHouseSkins = 7
};
