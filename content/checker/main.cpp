// check_content CONTENT PACKED
//     tells every slip of the pen in the configurations, the server's settings and the views of CONTENT, from
//     which PACKED was made

#include <cstdio>
#include <exception>

#include "content/checker/content_check.h"
#include "engine/runtime/runtime.h"
#include "game/shell/start/vantrel_client.h"

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("check_content CONTENT PACKED\n", stderr);
        return 2;
    }
    try {
        vantrel::Runtime runtime(
            {.data = {}, .content = argv[2], .arguments = {}, .isVisible = false, .isStepped = true});
        vantrel::VantrelClient::AddComponents(runtime);
        vantrel::ContentCheck check(argv[1]);
        check.CheckConfigurations();
        check.CheckServer();
        check.CheckViews(runtime);
        for (const std::string& fault : check.Faults()) std::fprintf(stderr, "%s\n", fault.c_str());
        return check.Faults().empty() ? 0 : 1;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "error: the content can't be checked: %s\n", failure.what());
        return 1;
    }
}
