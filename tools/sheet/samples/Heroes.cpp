// Heroes and what they wear, their pets and heirlooms.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelBookFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/UI/Heroes/HeroSiteFrame.h"
#include "Classes/UI/Heroes/HeroTotemFrame.h"
#include "Classes/UI/Heroes/HeroTowerFrame.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/SoulArms/SoulArmsPromotionEffectFrame.h"
#include "tools/sheet/samples/All.h"

Samples heroesSamples() {
    static const auto building = [](int kind) { return GetMainPlayer()->GetBuildingByBaseId(uint8_t(kind)); };
    static const auto hero = [] { return GetMainPlayer()->GetHeroList().begin()->second; };
    return {
        {"HeroHandleFrame", [] { HeroHandleFrame::Instance()->goShow(hero()->GetID(), HandleExp); }},
        {"HeroAwakeFrame", [] { HeroAwakeFrame::Instance()->Show(GetMainPlayer()->GetHeroById(9)); }},
        {"HeroPeakLevelBookFrame", [] { HeroPeakLevelBookFrame::Instance()->goShow(10, nullptr); }},
        {"HeroTotemFrame", [] { HeroTotemFrame::Instance()->Show(building(Houses::CarvedPost)); }},
        {"HeroTowerFrame",
         [] {
             for (auto [id, house] : GetMainPlayer()->GetBuildingList())
                 if (house->isA(HouseKind::BoltTower)) return HeroTowerFrame::Instance()->Show(house);
         }},
        {"HeroPromotionFrame", [] { HeroPromotionFrame::Instance()->Show(hero()); }},
        {"SoulArmsPromotionEffectFrame",
         [] {
             constexpr uint16_t umbrella = 4;
             SoulArmsPromotionEffectFrame::Instance()->RespAdvanceSuccess({.id = umbrella});
         }},
        {"HeroSkinChangeFrame",
         [] {
             constexpr int32_t feastDayBaker = 2111;
             HeroSkinChangeFrame::Instance()->Show(feastDayBaker, nullptr);
         }},
        {"HeroSiteFrame", [] { HeroSiteFrame::Instance()->Show(building(Houses::HeroPorch)); }},
    };
}

Pages heroesPages() {
    static constexpr uint16_t aPet = 40001;
    return {
        {"PetFrame",
         {"pet",
          [] {
              // The pet has all cards that its next level takes.
              Messages::dispatch(
                  Message(MSG_RESP_UPDATE_PETINFO{.pet = {.id = aPet, .cards = 1, .level = 1, .hero = 1}}));
              PetFrame::Instance()->ShowPetUpdate(aPet, PetTabInfo);
          }}},
        {"PetFrame", {"hero", [] { PetFrame::Instance()->ChangeTab(PetTabPossession); }}},
        {"PetFrame", {"lessons", [] { PetFrame::Instance()->ChangeTab(PetTabLessons); }}},
        {"PetFrame", {"together", [] { PetFrame::Instance()->ChangeTab(PetTabHabits); }}},
        {"PetFrame",
         {"next level",
          [] {
              PetFrame::Instance()->ChangeTab(PetTabInfo);
              guide::press("PetFrame", "InfoCanvs.LeftCanvs.UpgradeBtn")();
          }}},
        {"PetHatcheryFrame",
         {"egg", [] { guide::press("PetHatcheryFrame", "HeroMainCanvs.BottomCanvs.Type_1")(); }}},
        {"PetHatcheryFrame",
         {"nests",
          [] {
              MSG_RESP_PET_EGG_HATCH_INFO nests{.slots = {1, 2, 3}, .hatching = 1, .seconds = 3700};
              Messages::dispatch(Message(nests));
          }}},
        {"Pet_GashaponFrame",
         {"help", [] { guide::press("Pet_GashaponFrame", "CanvasHouse.HelpCanvas.Canvas")(); }}},
        {"SoulArmsHallFrame",
         {"story",
          [] {
              guide::press(guide::row("SoulArmsHallFrame", "CanvasMain.SoulArmsListBox",
                                      "ItemCanvas.CanvasInfo0.InfoImg"))();
          }}},
        {"SoulArmsDevourFrame",
         {"books",
          [] { guide::press("SoulArmsDevourFrame", "CanvasMain.InfoCanvs.BottomCanvs.CanvasBtnDevour")(); }}},
        {"SoulArmsPromotionFrame",
         {"material", [] { guide::press("SoulArmsPromotionFrame", "CanvasMain.BottomCanvs.HeroCanvs")(); }}},
        {"SoulArmsSkillFrame",
         {"options",
          [] { guide::press("SoulArmsSkillFrame", "CanvasMain.SkillInfoCanvs.RefreshOptionCanvs")(); }}},
        {"SoulArmsInfoFrame",
         {"skills",
          [] {
              guide::press("SoulArmsInfoFrame", "CanvasTab_1")();
              guide::press("SoulArmsInfoFrame", "SoulArmsInfoCanvs.RigthCanvs.SkillHelpImg")();
          }}},
        {"ComposeHeroPosyFrame",
         {"several",
          [] {
              ComposeHeroPosyFrame::Instance()->ChangeTab(ComposeTabLines);
              guide::press(guide::row("ComposeHeroPosyFrame", "MainCanvs.PosyListCanvs.ListBoxPosy",
                                      "ItemCanvas_1"))();
              guide::press("ComposeHeroPosyFrame", "MainCanvs.CanvsTop.ComposeCanvs")();
          }}},
        {"CD_HeroFrame",
         {"lessons",
          [] { guide::press("CD_HeroFrame", "HeroInfoCanvs.BaseInfoCanvs.ExpCanvs.UpgradeCanvs")(); }}},
        {"HeroManualFrame", {"hero", [] { HeroManualFrame::Instance()->ShowHero(211); }}},
        {"HeroManualFrame", {"story", [] { guide::press("HeroManualFrame", "CanvasTab_2")(); }}},
        {"RunesFrame", {"levels", [] { guide::press("RunesFrame", "CanvasMain.CanvasTab")(); }}},
        {"HeroFrame", {"verses", [] { HeroFrame::Instance()->ShowHeroPosy(); }}},
        {"HeroFrame",
         {"line",
          [] { guide::press("HeroFrame", "HeroInfoCanvs.HeroPosyCanvs.CanvsPosyItems.ItemCanvs_1")(); }}},
        {"HeroFrame",
         {"rune",
          [] { guide::press("HeroFrame", "HeroInfoCanvs.HeroPosyCanvs.CanvsTop.TabCanvs.Tab_2")(); }}},
        {"HeroFrame", {"about him", [] { guide::press("HeroFrame", "CanvasTab_1")(); }}},
        {"HeroFrame",
         {"talent",
          [] { guide::press("HeroFrame", "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.TalentCanvs")(); }}},
        {"HeroFrame",
         {"values",
          [] { guide::press("HeroFrame", "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.AttrCanvs")(); }}},
        {"HeroFrame",
         {"where from",
          [] {
              guide::press("HeroFrame", "HeroInfoCanvs.BaseInfoCanvs.AttrCanvs.BaseAtrCanvs.BtnAddMore")();
          }}},
        {"HeroFrame", {"heirloom", [] { guide::press("HeroFrame", "CanvasTab_3")(); }}},
        {"HeroFrame", {"fate", [] { guide::press("HeroFrame", "CanvasTab_4")(); }}},
    };
}
