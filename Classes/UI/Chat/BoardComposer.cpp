#include "Classes/UI/Chat/BoardComposer.h"

#include <algorithm>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

constexpr engine::Color3 Chosen{255, 255, 255}, Hint{150, 156, 190};

// Splits a post such as "#211#Otto": the id of a text, and up to two words that are filled into it.
std::vector<std::string> partsOf(const std::string& post) {
    std::vector<std::string> parts;
    for (size_t at = 0; at < post.size() && post[at] == '#';) {
        const size_t end = std::min(post.find('#', at + 1), post.size());
        parts.push_back(post.substr(at + 1, end - at - 1));
        at = end;
    }
    return parts;
}
int32_t idOf(const std::string& post) {
    const std::vector<std::string> parts = partsOf(post);
    return parts.empty() ? 0 : int32_t(parseNumber(parts[0].c_str()));
}

}  // namespace

int Board::categoryOf(const std::string& post) {
    const int32_t text = idOf(post);
    if (!eventTables().IsValidSocialChatTextId(text)) return 0;
    return eventTables().IsConsortiaSeekTextId(text)     ? BoardSeeksGuild
           : eventTables().IsConsortiaInviteTextId(text) ? BoardSeeksMembers
                                                         : BoardTalk;
}

std::string Board::textOf(const std::string& post) {
    const int category = categoryOf(post);
    if (!category) return post;
    std::vector<std::string> parts = partsOf(post);
    parts.resize(3);
    if (category == BoardSeeksGuild) parts[1] = amountText(parseNumber(parts[1].c_str()));
    return engine::formatText(GetTextInfo(uint32_t(idOf(post))), parts[1], parts[2]);
}

void BoardComposer::choose(BoardCategory category) {
    const int32_t text = eventTables().RandomGetSocialChatTextId(category, idOf(m_post));
    if (text == 0) return reset();
    m_post = "#" + std::to_string(text);
    std::string inside;
    if (category == BoardSeeksGuild) inside = std::to_string(ownBattlePower());
    if (category == BoardSeeksMembers) inside = ::text(Guild::record().name);
    std::erase(inside, '#');
    if (!inside.empty()) m_post += "#" + inside;
    m_label->SetText(Board::textOf(m_post));
    m_label->SetColor(Chosen);
}

void BoardComposer::reset() {
    m_post.clear();
    m_label->SetTextId(Texts::SaySomething);
    m_label->SetColor(Hint);
}
