// What some modes add to the battle screen: health bars for bosses, the guild's buffs, and an announcement of
// spells that the mode gives to the player.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr size_t BossPanels = 5, BuffPanels = 2;  // in the layout
constexpr uint32_t TextLeader = 36236;

std::string bossPath(size_t i) { return formatText("CanvasBosses.CanvasBoss_%d", i); }

std::vector<int32_t> guildBuffs() {
    const auto& buffs = BattleHub::get().buffs;
    return buffs ? buffs() : std::vector<int32_t>();
}

}  // namespace

// --- Bosses

void BattleFrame::_initBossCanvas() {
    const auto& bosses = BattleHub::get().bosses;
    show("CanvasBosses", look().bosses);
    for (size_t i = 0; look().bosses && i < BossPanels; ++i) {
        const T_HeroInfo* row = i < bosses.size() ? heroTables().GetHeroInfo(bosses[i].kind) : nullptr;
        show(bossPath(i), row);
        show(bossPath(i) + ".ImgDead", false);
        auto* portrait = optional<D_Image>(bossPath(i) + ".ImgSoldier");
        if (row && portrait) portrait->SetImage(row->Icon_s);
    }
    // The world boss's legion has a leader who revives again and again: shows how often.
    const bool isLegion = look().spells == SpellsShown::WorldBoss;
    show("CanvasWorldBoss", isLegion);
    if (auto* label = optional<D_Label>("CanvasWorldBoss.TitleLabel")) label->SetTextId(TextLeader);
}

void BattleFrame::_updateBossCanvas() {
    const SceneBattleProcessor* battle = SceneBattleProcessor::Instance();
    if (auto* label = optional<D_Label>("CanvasWorldBoss.BossLabel"))
        label->SetText(timesText(battle->GetRevivalBossNum()));
    const auto& bosses = BattleHub::get().bosses;
    for (size_t i = 0; i < std::min(bosses.size(), BossPanels); ++i) {
        const CBaseSoldier* boss = bosses[i].unit();
        show(bossPath(i) + ".ImgDead", !boss || boss->hp < 1);
        auto* health = optional<D_ProgressEx>(bossPath(i) + ".ProgressHp");
        if (!health) continue;
        health->SetMaximum(boss ? std::max(boss->maxHp, 1) : 1);
        health->SetContentValue(boss ? std::max(boss->hp, 0) : 0);
    }
}

// --- The guild's buffs

void BattleFrame::_initConsortiaBuff() {
    const std::vector<int32_t> buffs = guildBuffs();
    show("CanvasBuffs", !buffs.empty());
    for (size_t i = 0; i < BuffPanels; ++i) {
        const T_BuffInfo* row = i < buffs.size() ? guildTables().GetBuffInfo(buffs[i]) : nullptr;
        const std::string icon = formatText("CanvasBuffs.CanvasBuff_%d.ImgIcon", i);
        show(icon, row);
        if (auto* image = optional<D_Image>(icon); image && row) image->SetImage(row->ImageIcon);
    }
}

void BattleFrame::_autoUseConsortiaBuff() {
    for (int32_t buff : guildBuffs()) {
        const T_BuffInfo* row = guildTables().GetBuffInfo(buff);
        if (!row) continue;
        m_plunderBonus += row->ResourcesAddition;
        if (const auto& used = BattleHub::get().buffUsed) used(buff);
        // These spells reach the whole map, wherever they are cast.
        MagicPlayer::GetInstance()->AddMagic(row->MagicID, row->Level, {});
    }
}

// --- Announcing a spell that the mode gives

void BattleFrame::_playBossMagic(int spell, int level) {
    constexpr float fadeSeconds = 0.5f, readSeconds = 2;
    constexpr int smallEffect = 10;  // a large one would hide the text
    const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
    auto* image = optional<D_Image>("CanvasMagicPlay.ImageMagic");
    if (!row || !image || level < 1 || size_t(level) > row->Levels.size()) return;
    _cleanBossMagicPlay();
    show("CanvasMagicPlay", true);
    image->SetImage(row->ImageIcon);
    image->setOpacity(0);
    image->run(Sequence::create({FadeIn::create(fadeSeconds), Delay::create(readSeconds),
                                 FadeOut::create(fadeSeconds),
                                 Call::create(bind(this, &BattleFrame::_cleanBossMagicPlay))}));
    const T_MagicLvlInfo& words = row->Levels[size_t(level - 1)];
    if (auto* name = optional<D_Label>("CanvasMagicPlay.LabelName")) name->SetTextId(uint32_t(words.NameID));
    if (auto* text = optional<D_Label>("CanvasMagicPlay.LabelDes")) text->SetTextId(uint32_t(words.TextId));
    m_announcement.play(smallEffect, image);
}

void BattleFrame::_cleanBossMagicPlay() {
    m_announcement.stop();
    if (auto* image = optional<D_Image>("CanvasMagicPlay.ImageMagic")) image->stopActions();
    show("CanvasMagicPlay", false);
}
