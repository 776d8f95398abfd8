#include "Classes/Platform/Features.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Logic/CloudData/CloudDataManager.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/Items/CItemMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Attacks.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Update/Update.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/UI/Bag/BagScreens.h"
#include "Classes/UI/Battle/Battle.h"
#include "Classes/UI/Common/Common.h"
#include "Classes/UI/Hero/Heroes.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/Login/Login.h"
#include "Classes/UI/MainCity/City.h"
#include "Classes/UI/Setting/Settings.h"
#include "Classes/UI/Shop/Shop.h"

void InstallFeatures() {
    InstallUserFile();
    InstallStart();
    InstallUpdate();
    InstallHeroes();
    InstallHeroSites();
    InstallHeroFates();
    InstallDungeons();
    InstallPets();
    InstallRacing();
    InstallGoblins();
    InstallLife();
    InstallItems();
    InstallBag();
    InstallSandTable();
    InstallUncharted();
    InstallResources();
    InstallPower();
    InstallLocalData();
    InstallHomeLayout();
    InstallMail();
    InstallMarketing();
    InstallCloudData();
    InstallBattles();
    InstallChoosePlayer();
    InstallAttacks();
    InstallCommonScreens();
    InstallLoginScreens();
    InstallInterlude();
    InstallSettings();
    InstallShop();
    InstallCity();
    InstallHeroScreens();
    InstallBattleScreens();
}
