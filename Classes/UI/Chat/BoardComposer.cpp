#include "Classes/UI/Chat/BoardComposer.h"

#include <algorithm>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/Row.h"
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
int32_t textIdOf(const std::string& post) {
    const std::vector<std::string> parts = partsOf(post);
    return parts.empty() ? 0 : int32_t(parseNumber(parts[0].c_str()));
}

}  // namespace

std::optional<BoardCategory> Board::categoryOf(const std::string& post) {
    const int32_t textId = textIdOf(post);
    if (!eventTables().IsValidSocialChatTextId(textId)) return {};
    if (eventTables().IsConsortiaSeekTextId(textId)) return BoardSeeksGuild;
    if (eventTables().IsConsortiaInviteTextId(textId)) return BoardSeeksMembers;
    return BoardTalk;
}

std::string Board::textOf(const std::string& post) {
    const std::optional<BoardCategory> category = categoryOf(post);
    if (!category) return post;
    std::vector<std::string> parts = partsOf(post);
    parts.resize(3);  // words that the post lacks are empty
    std::string &first = parts[1], &second = parts[2];
    if (category == BoardSeeksGuild) first = amountText(parseNumber(first.c_str()));  // his battle power
    return engine::formatText(GetTextInfo(uint32_t(textIdOf(post))), first, second);
}

void BoardComposer::choose(BoardCategory category) {
    const int32_t textId = eventTables().RandomGetSocialChatTextId(category, textIdOf(m_post));
    if (textId == 0) return reset();  // the table has no text of this category
    m_post = "#" + std::to_string(textId);
    std::string filledIn;
    if (category == BoardSeeksGuild) filledIn = std::to_string(ownBattlePower());
    if (category == BoardSeeksMembers) filledIn = text(Guild::record().name);
    std::erase(filledIn, '#');  // a guild's name can contain this sign, which separates the parts of a post
    if (!filledIn.empty()) m_post += "#" + filledIn;
    m_label->SetText(Board::textOf(m_post));
    m_label->SetColor(Chosen);
}

void BoardComposer::reset() {
    m_post.clear();
    m_label->SetTextId(Texts::SaySomething);
    m_label->SetColor(Hint);
}
