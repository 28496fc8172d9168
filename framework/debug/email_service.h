#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "framework/core/base_service.h"

namespace vantrel {

struct EmailServiceConfig : BaseCommonServiceConfig {
    std::string FromEmail, SmtpHost;
    int SmtpPort = 587;
    bool UseHTMLBody = true, IncludeAttachments = true;
};
BOOST_DESCRIBE_STRUCT(EmailServiceConfig, (BaseCommonServiceConfig),
                      (FromEmail, SmtpHost, SmtpPort, UseHTMLBody, IncludeAttachments))

/// One mail, ready to be handed to a server.
struct Email {
    std::string from;
    std::vector<std::string> to;
    std::string subject, body;
    bool isHtml = false;
    std::vector<std::filesystem::path> files;
};

/// Hands the mail over, with TLS and a certificate that is checked. Gives what went wrong, or nothing. Takes
/// its time.
std::string SendBySmtp(const std::string& host, int port, const Email& email);

/// Sends files to developers. What is too much for one mail goes in several.
class EmailService : public ConfiguredService<EmailServiceConfig> {
public:
    static constexpr float MaxAttachmentsSizeMB = 24;
    using Sender = std::function<std::string(const Email&)>;

    /// `sender` takes the place of the configured server.
    explicit EmailService(Sender sender = {}) : _sender(std::move(sender)) {}

    /// Sends a mail. Returns at once; a thread does the work. Failures are logged.
    void SendEmail(std::vector<std::string> recipients, const std::string& subject, const std::string& body,
                   const std::vector<std::filesystem::path>& files);

    /// Sorts files into mails, in their order. One that can't be read or is too large for any mail is logged
    /// and left out.
    static std::vector<std::vector<std::filesystem::path>> SplitAttachmentsToMaxEmailSize(
        const std::vector<std::filesystem::path>& files);

private:
    const Sender _sender;
};

}  // namespace vantrel
