#include "framework/debug/email_service.h"

#include <curl/curl.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <memory>
#include <thread>

#include "framework/core/debugger.h"

namespace vantrel {

namespace {

/// Prevents header injection: with a line break in it, a subject or an address would add headers of its own.
bool IsOneLine(const std::string& text) { return text.find_first_of("\r\n") == std::string::npos; }

/// The present moment, as mails write it.
std::string DateOfNow() {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    char text[40];
    return {text, std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S +0000", gmtime_r(&now, &parts))};
}

void SendAll(const std::vector<Email>& emails, const EmailService::Sender& send) {
    for (const Email& email : emails) {
        const std::string error = send(email);
        if (error.empty()) continue;
        // Not by `Debugger`: its events belong to the main thread.
        return LogError("EmailService: Email failed:" + error);
    }
}

}  // namespace

std::string SendBySmtp(const std::string& host, int port, const Email& email) {
    if (email.to.empty()) return "it has no recipient";  // curl would send nothing, and call it done
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
    const std::unique_ptr<curl_mime, decltype(&curl_mime_free)> mime(curl_mime_init(curl.get()),
                                                                     curl_mime_free);
    curl_mimepart* body = curl_mime_addpart(mime.get());
    curl_mime_data(body, email.body.c_str(), email.body.size());
    curl_mime_type(body, email.isHtml ? "text/html; charset=utf-8" : "text/plain; charset=utf-8");
    curl_mime_encoder(body, "base64");  // servers refuse long lines, and line breaks as texts have them
    for (const auto& file : email.files) {
        curl_mimepart* part = curl_mime_addpart(mime.get());
        curl_mime_filedata(part, file.c_str());
        curl_mime_encoder(part, "base64");
    }
    curl_slist *recipients = nullptr, *headers = nullptr;
    std::string to;
    for (const std::string& address : email.to) {
        recipients = curl_slist_append(recipients, address.c_str());
        to += (to.empty() ? "" : ", ") + address;
    }
    for (const std::string& header :
         {"Date: " + DateOfNow(), "From: " + email.from, "To: " + to, "Subject: " + email.subject})
        headers = curl_slist_append(headers, header.c_str());
    char error[CURL_ERROR_SIZE] = "";
    curl_easy_setopt(curl.get(), CURLOPT_URL, ("smtp://" + host + ":" + std::to_string(port)).c_str());
    curl_easy_setopt(curl.get(), CURLOPT_USE_SSL, static_cast<long>(CURLUSESSL_ALL));
    curl_easy_setopt(curl.get(), CURLOPT_MAIL_FROM, email.from.c_str());
    curl_easy_setopt(curl.get(), CURLOPT_MAIL_RCPT, recipients);
    curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(curl.get(), CURLOPT_MIMEPOST, mime.get());
    curl_easy_setopt(curl.get(), CURLOPT_ERRORBUFFER, error);
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    const CURLcode code = curl_easy_perform(curl.get());
    curl_slist_free_all(recipients);
    curl_slist_free_all(headers);
    if (code == CURLE_OK) return {};
    return *error ? error : curl_easy_strerror(code);
}

std::vector<std::vector<std::filesystem::path>> EmailService::SplitAttachmentsToMaxEmailSize(
    const std::vector<std::filesystem::path>& files) {
    std::vector<std::vector<std::filesystem::path>> groups;
    float total = 0;
    for (const auto& file : files) {
        std::error_code error;
        const auto bytes = std::filesystem::file_size(file, error);
        if (!error && !std::ifstream(file)) error = std::make_error_code(std::errc::permission_denied);
        const float size = error ? 0 : static_cast<float>(bytes) / (1 << 20);
        if (error || size >= MaxAttachmentsSizeMB) {
            Debugger::LogError("EmailService: Add attachment failed for file: " + file.string() + ", " +
                               (error ? error.message() : "it is too large"));
            continue;
        }
        if (groups.empty() || total + size >= MaxAttachmentsSizeMB) {
            groups.emplace_back();
            total = 0;
        }
        total += size;
        groups.back().push_back(file);
    }
    return groups;
}

void EmailService::SendEmail(std::vector<std::string> recipients, const std::string& subject,
                             const std::string& body, const std::vector<std::filesystem::path>& files) {
    if (!IsInitialized()) return Debugger::LogError("EmailService: Email failed:it is switched off");
    const EmailServiceConfig& config = Config();
    if (!IsOneLine(subject) || !std::ranges::all_of(recipients, IsOneLine))
        return Debugger::LogError("EmailService: Email failed:a subject or an address has several lines");
    Email email{config.FromEmail, std::move(recipients), subject, body, config.UseHTMLBody, {}};
    std::vector<Email> emails;
    const auto groups = config.IncludeAttachments ? SplitAttachmentsToMaxEmailSize(files)
                                                  : std::vector<std::vector<std::filesystem::path>>();
    for (size_t i = 0; i < groups.size(); ++i) {
        email.subject = std::to_string(i + 1) + "/" + std::to_string(groups.size()) + subject;
        email.files = groups[i];
        emails.push_back(email);
    }
    if (emails.empty()) emails.push_back(email);
    Sender send = _sender;
    if (!send) {
        send = [host = config.SmtpHost, port = config.SmtpPort](const Email& one) {
            return SendBySmtp(host, port, one);
        };
    }
    std::thread([emails = std::move(emails), send = std::move(send)] { SendAll(emails, send); }).detach();
}

}  // namespace vantrel
