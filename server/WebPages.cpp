// Web pages that the game opens.
#include "server/Feature.h"
#include "server/Pages.h"

namespace sample {

void InstallWebPages() {
    struct Page {
        const char *path, *title, *text;
    };
    static constexpr Page pages[] = {
        {"/terms", "Terms",
         "Be kind to your neighbours, even while you rob them. What you win is yours to keep."},
        {"/about/agreement.php", "User agreement",
         "You play, we keep the lanterns burning. Either side may stop whenever it likes."},
        {"/privacy", "Privacy",
         "These servers run on your own machine. What they know of you never leaves it."},
        {"/help", "Help", "Tell us what went wrong, and what you did just before. A picture helps."},
        {"/forum", "Forum", "Nobody has written anything yet. The kettle is on."},
        {"/praise", "Thank you", "We are glad that you like it on your hill."},
        {"/follow", "News",
         "The Apple Fair stays for three days, rests for three and comes back. "
         "Whenever its tent stands at the edge of your hill, bring your tokens and a big basket!"},
    };
    for (const Page& page : pages)
        onPage(page.path, [&page](World&, Query&) {
            return translatedPage(
                std::string("<!doctype html><meta charset=utf-8><title>") + page.title +
                "</title><body dir=auto style=\"font:18px sans-serif;max-width:32em;margin:4em auto\"><h1>" +
                page.title + "</h1><p>" + page.text + "</p>");
        });
}

}  // namespace sample
